#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game::NYEvent2025 {

enum class NYRewardCostType { None, Free, Snowballs, Premium_RV, RV };
enum class NYRewardType { None, Map, Character, Vehicle, Crowbar, Weapon, Gold };

// One reward of the track.
struct NYEventRewardData {
    std::string RewardName;
    NYRewardCostType RewardCostType = NYRewardCostType::None;
    NYRewardType RewardType = NYRewardType::None;
    std::string RewardId;  // "Winter" opens the map, others an item of the catalogue or a skin
    int RewardCost = 0;    // snowballs, or ads
};

// The snowball event: assets/Configs/NYEvent.json.
struct NYEventConfig {
    std::string EventName;
    int EventDurationInDays = 0;  // until the maker's setting arrives
    float AirdropTimerMinutes = 5;
    int AirdropLootAmountMin = 5, AirdropLootAmountMax = 10;  // snowballs; each airdrop has the larger number
    std::vector<NYEventRewardData> EventRewardsData;          // in the order in which they are claimed

    static const NYEventConfig& Instance();
};

}  // namespace game::NYEvent2025
