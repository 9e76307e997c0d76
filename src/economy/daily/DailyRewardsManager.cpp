#include "economy/daily/DailyRewardsManager.h"

#include <algorithm>

#include "boot/Timer.h"
#include "content/VeltroServer.h"
#include "core/RecordFile.h"
#include "core/TimerGlobal.h"
#include "economy/daily/DailyRewardsWindow.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/data/Preferences.h"
#include "menu/MainPanelManager.h"

namespace game {

namespace {

struct ClaimedRewards {
    std::vector<std::string> dailyRewards;  // ids of the claimed rewards, the oldest first

    RECORD_FIELDS(dailyRewards)
};

constexpr const char* freeKey = "LastDailyRewardsTime";
constexpr const char* adKey = "LastDailyRewardsForAdTime";
constexpr const char* countKey = "DailyRewardsCount";

Files::Path FilePath() { return Files::Root() / "DailyRewards"; }
ClaimedRewards ReadDailyRewards() { return RecordFile::Load<ClaimedRewards>(FilePath()).value_or(ClaimedRewards()); }

// Returns true as well if no time is stored, even when the clock stands at 1970.
bool IsDayAgo(const char* key) {
    constexpr int day = 24 * 60 * 60;
    const int64_t passed = VeltroServer::ToUnixTimeSeconds(*Timer::TimeNow) - Preferences().GetInt(key, -day);
    return TimerGlobal::SecondsLeft(double(passed), day) == 0;
}

bool IsDue(bool forAd) { return IsDayAgo(freeKey) || (forAd && IsDayAgo(adKey)); }

// Stores that the player has this reward. Returns false if it can't be stored.
bool Remember(const std::string& id) {
    return RecordFile::Change<ClaimedRewards>(FilePath(), [&](ClaimedRewards& claimed) {
               const bool isNew = std::ranges::count(claimed.dailyRewards, id) == 0;
               if (isNew) claimed.dailyRewards.push_back(id);
               return isNew;
           }) != Storing::Failed;
}

}  // namespace

bool DailyRewardsManager::IsClaimed(const std::string& id) {
    return std::ranges::count(ReadDailyRewards().dailyRewards, id) > 0;
}

int DailyRewardsManager::ClaimedCount() { return std::max(Preferences().GetInt(countKey), 0); }

bool DailyRewardsManager::dailyRewardIsAble() { return *Timer::initialized && IsDue(false); }

bool DailyRewardsManager::dailyRewardForAdIsAble() { return *Timer::initialized && IsDue(true); }

void DailyRewardsManager::OnResulted(const std::string& id, bool succes, bool forAd) {
    if (!succes) return;
    PreferenceStore& stored = Preferences();
    const Storing claimed = stored.Change([&] {
        if (!IsDue(forAd) || !Remember(id)) return false;  // another running game of this player claimed it first
        stored.SetInt(countKey, ClaimedCount() + 1);
        // When the free reward is claimed, the one for an ad is due again, so that both are available on the same day.
        if (!forAd && !IsDayAgo(adKey)) stored.SetInt(adKey, stored.GetInt(freeKey));
        stored.SetInt(forAd ? adKey : freeKey, int(VeltroServer::ToUnixTimeSeconds(*Timer::TimeNow)));
        return true;
    });
    if (claimed == Storing::Done) OnDailyRewardAdded->Raise();
}

// Waits at most five seconds: without a network the server's clock never arrives, and other windows wait for this one.
Routine DailyRewardsManager::WaitForClock() {
    co_await Seconds(1);
    constexpr double longest = 5;
    const double end = Time().RealNow() + longest;
    while (!*Timer::initialized && Time().RealNow() < end) co_await NextFrame();
    CheckOpenDailyRewardsWindow();
}

void DailyRewardsManager::CheckOpenDailyRewardsWindow() {
    auto* window = FindComponent<DailyRewardsWindow>(true);
    const auto* panels = MainPanelManager::Instance();
    const bool atHome = !panels || panels->currentPanelIndex == 0;
    if (window && atHome && window->HasNext() && dailyRewardIsAble())
        window->Show();
    else
        OnWindowClosed->Raise();
}

}  // namespace game
