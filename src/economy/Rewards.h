#pragma once

#include <string>

#include "core/GameObjectType.h"

namespace game {

// What the player has earned elsewhere in the game, for those who show it.
class Rewards {
public:
    static bool IsEventRewardClaimed(const std::string& id);  // in one of the events of the year
    static bool IsMerged(GameObjectType type);                // made by the merge machine
    static bool IsLuckyBoxUnlocked(GameObjectType type);
};

}  // namespace game
