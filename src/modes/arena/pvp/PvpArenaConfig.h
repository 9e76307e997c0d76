#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game {

// A fighter of the arena.
struct PvpArenaItemData {
    std::string Id;             // name of the fighter's GameObjectType
    int CoinsPrice = 0;         // price in arena money
    int RewardPrice = 1;        // number of ads that earn the fighter instead
    bool HasSuperPower = true;  // shows a star on the card

    RECORD_FIELDS(Id, CoinsPrice, RewardPrice, HasSuperPower)
};

// Fighters and rewards of the arena, loaded from the resource "Configs/PvpArena".
struct PvpArenaConfig {
    int DefaultCharactersCount = 5;  // the first items of the list, which every player owns
    int WinScorePointsReward = 0, LoseScorePointsReward = 0;
    std::vector<PvpArenaItemData> ItemsData;  // from weak to strong; opponents of low levels use only the first ones

    RECORD_FIELDS(DefaultCharactersCount, WinScorePointsReward, LoseScorePointsReward, ItemsData)
};

}  // namespace game
