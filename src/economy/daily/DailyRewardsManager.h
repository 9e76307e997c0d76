#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace game {

class DailyRewardsWindow;

// Gives one reward a day for coming back, and the next one for an ad. A day has 24 hours of the server's clock (Timer),
// which the player can't put forward. In the menu it opens the window by itself when a reward is due.
class DailyRewardsManager : public Component {
public:
    static inline Static<Event<>> OnDailyRewardAdded;
    // The window has closed, or it won't open by itself: other windows of the menu may.
    static inline Static<Event<>> OnWindowClosed;

    static bool IsClaimed(const std::string& id);
    static int ClaimedCount();  // the next reward has this place on the ladder
    static bool dailyRewardIsAble();
    static bool dailyRewardForAdIsAble();
    static void Claim(const std::string& id, bool forAd) { OnResulted(id, true, forAd); }
    static void OnResulted(const std::string& id, bool succes, bool forAd);

    // Opens the window, or says that it won't open.
    void CheckOpenDailyRewardsWindow();

    void Start() override { StartRoutine(WaitForClock()); }

private:
    Routine WaitForClock();
};

}  // namespace game
