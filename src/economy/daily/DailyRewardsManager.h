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

// Gives the player one reward a day for coming back, and one more for watching an ad. A day is 24 hours of the server's
// clock (Timer), which the player can't change. When a reward is due in the menu, the window opens by itself.
class DailyRewardsManager : public Component {
public:
    static inline Static<Event<>> OnDailyRewardAdded;
    // Raised when the window has closed or won't open by itself. Other windows of the menu may open then.
    static inline Static<Event<>> OnWindowClosed;

    static bool IsClaimed(const std::string& id);
    static int ClaimedCount();  // also the index of the next reward
    static bool dailyRewardIsAble();
    static bool dailyRewardForAdIsAble();
    static void Claim(const std::string& id, bool forAd) { OnResulted(id, true, forAd); }
    static void OnResulted(const std::string& id, bool succes, bool forAd);

    // Opens the window if a reward is due; otherwise raises OnWindowClosed.
    void CheckOpenDailyRewardsWindow();

    void Start() override { StartRoutine(WaitForClock()); }

private:
    Routine WaitForClock();
};

}  // namespace game
