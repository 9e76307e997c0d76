#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game::NYEvent2025 {

enum class NYRewardCostType { None, Free, Snowballs, Premium_RV, RV };
enum class NYRewardType { None, Map, Character, Vehicle, Crowbar, Weapon, Gold };

// One reward of the reward track.
struct NYEventRewardData {
    std::string RewardName;
    NYRewardCostType RewardCostType = NYRewardCostType::None;
    NYRewardType RewardType = NYRewardType::None;
    std::string RewardId;  // "Winter" opens that map; other ids name an item of the catalogue or a skin
    int RewardCost = 0;    // number of snowballs or ads
};

// Settings of the snowball event: assets/Configs/NYEvent.json.
struct NYEventConfig {
    std::string EventName;
    int EventDurationInDays = 0;  // used until the remote setting arrives
    float AirdropTimerMinutes = 5;
    // Snowballs in a crate; at present always the larger number.
    int AirdropLootAmountMin = 5, AirdropLootAmountMax = 10;
    std::vector<NYEventRewardData> EventRewardsData;  // in the order in which they are claimed

    static const NYEventConfig& Instance();
};

}  // namespace game::NYEvent2025
