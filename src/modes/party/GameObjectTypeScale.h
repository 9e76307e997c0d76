#pragma once

#include <string>

#include "engine/data/Json.h"

namespace game {

// Size of a character in the merge machine, and the height in metres at which it disappears when it is sucked in.
struct GameObjectTypeScale {
    std::string GameObjectType;  // name of the type
    float Scale = 1;
    float VacuumOffset = 0;

    RECORD_FIELDS(GameObjectType, Scale, VacuumOffset)
};

}  // namespace game
