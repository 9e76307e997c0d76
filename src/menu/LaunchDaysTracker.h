#pragma once

#include <set>

#include "engine/base/DateTime.h"

namespace game {

namespace Features::Trackers {

// Counts the days on which the game was started.
class LaunchDaysTracker {
public:
    static void Initialize();  // counts today
    static int GetUniqueLaunchDaysCount();
    static void ClearSaved();

private:
    static std::set<DateTime> Load();
};

}  // namespace Features::Trackers

}  // namespace game
