#include "economy/daily/DailyRewardsManager.h"

#include <algorithm>

#include "boot/Timer.h"
#include "content/VeltroServer.h"
#include "core/RecordFile.h"
#include "economy/daily/DailyRewardsWindow.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/data/Preferences.h"
#include "menu/MainPanelManager.h"

namespace game {

namespace {

struct ClaimedRewards {
    std::vector<std::string> dailyRewards;  // their ids, the oldest first

    RECORD_FIELDS(dailyRewards)
};

constexpr const char* freeKey = "LastDailyRewardsTime";
constexpr const char* adKey = "LastDailyRewardsForAdTime";
constexpr const char* countKey = "DailyRewardsCount";

Files::Path FilePath() { return Files::Root() / "DailyRewards"; }
ClaimedRewards ReadDailyRewards() { return RecordFile::Load<ClaimedRewards>(FilePath()).value_or(ClaimedRewards()); }

bool IsDayAgo(const char* key) {
    constexpr int64_t day = 24 * 60 * 60;
    return VeltroServer::ToUnixTimeSeconds(*Timer::TimeNow) - Preferences().GetInt(key) >= day;
}

}  // namespace

bool DailyRewardsManager::IsClaimed(const std::string& id) {
    return std::ranges::count(ReadDailyRewards().dailyRewards, id) > 0;
}

int DailyRewardsManager::ClaimedCount() { return std::max(Preferences().GetInt(countKey), 0); }

bool DailyRewardsManager::dailyRewardIsAble() { return *Timer::initialized && IsDayAgo(freeKey); }

bool DailyRewardsManager::dailyRewardForAdIsAble() {
    return *Timer::initialized && (IsDayAgo(adKey) || IsDayAgo(freeKey));
}

void DailyRewardsManager::OnResulted(const std::string& id, bool succes, bool forAd) {
    if (!succes) return;
    ClaimedRewards claimed = ReadDailyRewards();
    claimed.dailyRewards.push_back(id);
    RecordFile::Save(FilePath(), claimed);
    PreferenceStore& stored = Preferences();
    stored.SetInt(countKey, ClaimedCount() + 1);
    // Both come on the same day: with the free one the one for an ad is due again.
    if (!forAd && !IsDayAgo(adKey)) stored.SetInt(adKey, stored.GetInt(freeKey));
    stored.SetInt(forAd ? adKey : freeKey, int(VeltroServer::ToUnixTimeSeconds(*Timer::TimeNow)));
    stored.Save();
    OnDailyRewardAdded->Raise();
}

// Without a network the clock never comes, and others wait for their turn.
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
