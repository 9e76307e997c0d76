#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game {

// A fighter of the arena.
struct PvpArenaItemData {
    std::string Id;             // the name of his GameObjectType
    int CoinsPrice = 0;         // arena money that buys him
    int RewardPrice = 1;        // or ads that earn him
    bool HasSuperPower = true;  // marked on his card

    RECORD_FIELDS(Id, CoinsPrice, RewardPrice, HasSuperPower)
};

// The resource "Configs/PvpArena".
struct PvpArenaConfig {
    int DefaultCharactersCount = 5;  // so many of the first items belong to everybody
    int WinScorePointsReward = 0, LoseScorePointsReward = 0;
    std::vector<PvpArenaItemData> ItemsData;  // from weak to strong: low opponents choose among the first

    RECORD_FIELDS(DefaultCharactersCount, WinScorePointsReward, LoseScorePointsReward, ItemsData)
};

}  // namespace game
