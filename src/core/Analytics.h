#pragma once

#include <cstdint>

#include "engine/base/Value.h"

namespace game::PellionCOnline::Analytics {

// How long and how often the player has played. Analytics events carry these figures.
class Analytics {
public:
    static int64_t TotalPlaytimeSec();
    static int64_t TotalPlaytTimeOfflineSec();
    static int64_t TotalPlaytTimeOnlineSec();
    static void SetTotalPlaytimeSec(int64_t seconds);
    static void SetTotalPlaytTimeOfflineSec(int64_t seconds);
    static void SetTotalPlaytTimeOnlineSec(int64_t seconds);
    static int64_t TotalPlaytimeMin() { return Minutes(TotalPlaytimeSec()); }
    static int64_t TotalPlaytimeOfflineMin() { return Minutes(TotalPlaytTimeOfflineSec()); }
    static int64_t TotalPlaytimeOnlineMin() { return Minutes(TotalPlaytTimeOnlineSec()); }
    static int DaysInGame();  // days of play time, not of the calendar; the first day is 1
    static int SessionNumber();
    static void SetSessionNumber(int number);
    // All of these figures, under the names that analytics events use.
    static ValueTable DefaultData();

private:
    static int64_t Minutes(int64_t seconds) { return int64_t(float(seconds) / 60); }
};

}  // namespace game::PellionCOnline::Analytics
