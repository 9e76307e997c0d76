#pragma once

#include <set>
#include <string>

#include "engine/base/Component.h"
#include "engine/base/DateTime.h"
#include "engine/base/Task.h"

namespace game {

namespace Features::Trackers {

// On how many days the game was started.
class LaunchDaysTracker {
public:
    static void Initialize();  // counts today
    static int GetUniqueLaunchDaysCount();
    static void ClearSaved();

private:
    static std::set<DateTime> Load();
};

}  // namespace Features::Trackers

// Asks for a review on the second day, once.
class MyReviewManager : public Component {
public:
    void Start() override;

private:
    Task<> AskForReview();
};

// The game's page where it is sold.
class StoreOpener {
public:
    static void OpenStorePage(const std::string& packageName);
};

}  // namespace game
