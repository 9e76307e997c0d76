#pragma once

#include <string_view>

namespace game {

// Names of the events that tell how far a new player comes.
struct AnalyticsConstants {
    static constexpr std::string_view PLAYER_AGE = "ftue_age_";
};

}  // namespace game
