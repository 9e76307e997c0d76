#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game::Logic::BlackFridayEvent {

// What players get for playing long: assets/Configs/BlackFriday.json.
struct BlackFridayConfig {
    struct BlackFridayRewardData {
        std::string Name;
        std::string Id;
        float PlayTime = 0;   // seconds of all that he must have played
        std::string Icon;     // a sign, see Glyph
        bool IsSkin = false;  // which he then puts on

        RECORD_FIELDS(Name, Id, PlayTime, Icon, IsSkin)
    };
    std::vector<BlackFridayRewardData> RewardsData;  // as they are shown

    RECORD_FIELDS(RewardsData)

    static const BlackFridayConfig& Instance();
};

}  // namespace game::Logic::BlackFridayEvent
