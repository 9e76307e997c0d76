#pragma once

#include <cstdint>

#include "engine/base/Value.h"

namespace game::PellionCOnline::Analytics {

// How long and how often the player has played, to go along with what is reported.
class Analytics {
public:
    static int64_t TotalPlaytimeSec();
    static void SetTotalPlaytimeSec(int64_t seconds);
    static int64_t TotalPlaytimeMin() { return int64_t(float(TotalPlaytimeSec()) / 60); }
    static int DaysInGame();  // of play time, not of the calendar; from 1
    static int SessionNumber();
    static void SetSessionNumber(int number);
    // "total_playtime_min", "total_playtime_sec", "days_in_game", "session_number".
    static ValueTable DefaultData();
};

}  // namespace game::PellionCOnline::Analytics
