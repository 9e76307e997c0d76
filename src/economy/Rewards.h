#pragma once

#include "catalogue/GameObjectType.h"

namespace game {

// What the player has earned in other modes, for those who show it.
class Rewards {
public:
    static bool IsMerged(GameObjectType type);  // made by the merge machine
    static bool IsLuckyBoxUnlocked(GameObjectType type);
};

}  // namespace game
