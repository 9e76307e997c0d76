#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game {

// The contents of assets/Configs/EarnedItems.json: items that the player does not have from the start. Each list names
// the types of items that are earned in one way. A reward has the name of its item.
struct EarnedItems {
    using Types = std::vector<std::string>;
    Types collections;   // found on maps
    Types dailyRewards;  // for coming back, in the order of the days
    Types newYearRewards, blackFridayRewards;
    Types mergeMachine, luckyBoxes, coins, announcement;
    Types trends;  // the newest items
    Types visits;  // earned by visits to the players' web page; there from the start if the settings have no such page
    std::map<std::string, Types> maps;  // offered on this map only, until the player has placed them once

    RECORD_FIELDS(collections, dailyRewards, newYearRewards, blackFridayRewards, mergeMachine, luckyBoxes, coins,
                  announcement, trends, visits, maps)
};

}  // namespace game
