#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game {

// assets/Configs/EarnedItems.json: items that the player does not have from the start, by what gives them to him. All
// go by their types; a reward has the name of its item.
struct EarnedItems {
    using Types = std::vector<std::string>;
    Types collections;   // found on maps
    Types dailyRewards;  // for coming back, in the order of the days
    Types newYearRewards, blackFridayRewards;
    Types mergeMachine, luckyBoxes, coins, announcement;
    Types trends;  // the newest
    Types visits;  // to the players' page in the web; his from the start where the settings know none
    std::map<std::string, Types> maps;  // are met on this map, and come along to others once the player has placed them

    RECORD_FIELDS(collections, dailyRewards, newYearRewards, blackFridayRewards, mergeMachine, luckyBoxes, coins,
                  announcement, trends, visits, maps)
};

}  // namespace game
