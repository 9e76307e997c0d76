#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game::Logic::BlackFridayEvent {

// Rewards for long play during the Black Friday event: assets/Configs/BlackFriday.json.
struct BlackFridayConfig {
    struct BlackFridayRewardData {
        std::string Name;
        std::string Id;
        float PlayTime = 0;   // seconds that the player must have played altogether
        std::string Icon;     // name of a sign, see Glyph
        bool IsSkin = false;  // the player puts it on when he claims it

        RECORD_FIELDS(Name, Id, PlayTime, Icon, IsSkin)
    };
    std::vector<BlackFridayRewardData> RewardsData;  // in the order in which they are shown

    RECORD_FIELDS(RewardsData)

    static const BlackFridayConfig& Instance();
};

}  // namespace game::Logic::BlackFridayEvent
