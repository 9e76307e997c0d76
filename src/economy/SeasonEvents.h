#pragma once

#include <string>

namespace game {

// What the rest of the game asks about the events of the year.
class SeasonEvents {
public:
    static bool IsNewYearRewardClaimed(const std::string& reward);
    static bool HasNewYear2026Ended();
};

}  // namespace game
