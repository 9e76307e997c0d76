#pragma once

#include "engine/data/Json.h"

namespace game {

// A house that the player owns in the role-play city.
struct PlayersPropertie {
    int plotId = 0;
    int propertyId = 0;  // id of the house that stands there

    // Asks the servers which houses the local player owns, and puts them into his properties. The lobby does so too;
    // this is for rooms that are entered in another way. Does nothing if they are known already.
    static void MakeKnown();

    RECORD_FIELDS(plotId, propertyId)
};

}  // namespace game
