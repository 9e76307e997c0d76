#pragma once

#include <string>

#include "catalogue/GameObjectType.h"

namespace game {

// What the player has earned elsewhere in the game, for those who show it.
class Rewards {
public:
    static bool IsNewYearEventHere();
    static bool IsNewYearRewardClaimed(const std::string& id);
    static bool IsBlackFridayHere();
    static bool IsMerged(GameObjectType type);  // made by the merge machine
    static bool IsLuckyBoxUnlocked(GameObjectType type);
    static bool HasAnnouncementEventEnded();
};

}  // namespace game
