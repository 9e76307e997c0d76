#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game {

// The plots of one player of a room, as the room's properties list them.
struct UserAndPlots {
    std::string userId;
    std::vector<int> occupiedPlots;

    RECORD_FIELDS(userId, occupiedPlots)
};

}  // namespace game
