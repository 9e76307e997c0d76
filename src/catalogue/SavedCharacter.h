#pragma once

#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/data/Json.h"
#include "engine/math/Vector.h"

namespace game {

// A character, monster or weapon that the player has made. Each is stored as a file.
struct SavedCharacter {
    // The part that the player has chosen in one category.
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
    std::string date;  // text that sorts by time
    // Place and size of a picture monster's picture in its frame, and the width of that frame.
    Vector3 imageOffset, imageScale = Vector3::One;
    float defaultImageSize = 0;
    bool isWeapon = false;
    float damage = 0, roundsPerMinute = 0;

    // Returns the value in records of objects that aren't characters of the player's own making.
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
