#pragma once

#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/data/Json.h"
#include "engine/math/Vector.h"

namespace game {

struct BoneAdjustment {
    std::string Name;  // name of the bone
    Vector3 Scale = Vector3::One;

    RECORD_FIELDS(Name, Scale)
};

// Changed proportions of a character. The player makes them in the CharacterEditor, and each set is a file.
struct BonesAdjustmentSet {
    game::GameObjectType GameObjectType = game::GameObjectType::None;
    std::vector<BoneAdjustment> Bones;
    std::string imageData;  // a picture as Base64 text
    bool firstCharacter = false;
    std::string fileName;

    RECORD_FIELDS(GameObjectType, Bones, imageData, firstCharacter, fileName)
};

}  // namespace game
