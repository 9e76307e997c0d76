#pragma once

#include "engine/data/Json.h"

namespace game {

// A house that the player owns in the role-play city.
struct PlayersPropertie {
    int plotId = 0;
    int propertyId = 0;  // which house stands there

    RECORD_FIELDS(plotId, propertyId)
};

}  // namespace game
