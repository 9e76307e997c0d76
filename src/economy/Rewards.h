#pragma once

#include <string>

#include "core/GameObjectType.h"

namespace game {

// Tells what the player has earned in other parts of the game.
class Rewards {
public:
    static bool IsEventRewardClaimed(const std::string& id);  // in the snowball event or the Black Friday event
    static bool IsMerged(GameObjectType type);                // made by the merge machine
    static bool IsLuckyBoxUnlocked(GameObjectType type);
};

}  // namespace game
