#pragma once

#include <string>

#include "engine/data/Json.h"

namespace game {

// How large an object comes out of the merge machine, and where its vacuum holds it.
struct GameObjectTypeScale {
    std::string GameObjectType;  // by its name
    float Scale = 1;
    float VacuumOffset = 0;

    RECORD_FIELDS(GameObjectType, Scale, VacuumOffset)
};

}  // namespace game
