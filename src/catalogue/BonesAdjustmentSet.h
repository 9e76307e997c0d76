#pragma once

#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/data/Json.h"
#include "engine/math/Vector.h"

namespace game {

struct BoneAdjustment {
    std::string Name;  // of the bone
    Vector3 Scale = Vector3::One;

    RECORD_FIELDS(Name, Scale)
};

// Other proportions for a character: a file of the player's, see CharacterEditor.
struct BonesAdjustmentSet {
    game::GameObjectType GameObjectType = game::GameObjectType::None;
    std::vector<BoneAdjustment> Bones;
    std::string imageData;  // a picture as Base64 text
    bool firstCharacter = false;
    std::string fileName;

    RECORD_FIELDS(GameObjectType, Bones, imageData, firstCharacter, fileName)
};

}  // namespace game
