#pragma once

#include "engine/data/Json.h"

namespace game {

// A house that the player owns in the role-play city.
struct PlayersPropertie {
    int plotId = 0;
    int propertyId = 0;  // which house stands there

    // Reads from the maker's servers what the own player has, for those of his rooms that he doesn't enter by the
    // lobby. Does nothing when it is known.
    static void MakeKnown();

    RECORD_FIELDS(plotId, propertyId)
};

}  // namespace game
