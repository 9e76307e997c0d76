#pragma once

#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/data/Json.h"
#include "engine/math/Vector.h"

namespace game {

// A character, monster or weapon that the player made: a file of his.
struct SavedCharacter {
    // The part that was chosen of a kind of parts.
    struct Configuration {
        int categoryType = 0;
        int selectedVariant = 0;

        RECORD_FIELDS(categoryType, selectedVariant)
    };

    std::vector<Configuration> configurations;
    GameObjectType modType = GameObjectType::None;
    int typeOfActor = 3;
    std::string imageData;  // a picture as Base64 text
    std::string characterName;
    std::string date;  // sorts by time
    // Where the picture of a picture monster lies in its frame, and how wide that frame was.
    Vector3 imageOffset, imageScale = Vector3::One;
    float defaultImageSize = 0;
    bool isWeapon = false;
    float damage = 0, roundsPerMinute = 0;

    // For things that are no such character.
    static SavedCharacter None() {
        SavedCharacter none;
        none.typeOfActor = 0;
        none.imageScale = {};
        return none;
    }

    RECORD_FIELDS(configurations, modType, typeOfActor, imageData, characterName, date, imageOffset, imageScale,
                  defaultImageSize, isWeapon, damage, roundsPerMinute)
};

}  // namespace game
