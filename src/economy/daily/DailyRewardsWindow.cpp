#include "economy/daily/DailyRewardsWindow.h"

#include "core/Format.h"
#include "economy/daily/DailyRewardsManager.h"
#include "engine/base/Coroutine.h"
#include "services/AdsManager.h"

namespace game {

void DailyRewardHolder::BuildUp(const std::string& name, const std::string& rewardId, int place) {
    nameTxt->SetText(name);
    dayTxt->SetText(Format("Day {0}", place + 1));
    claimedIco->SetActive(false);
    id = rewardId;
}

bool DailyRewardsWindow::HasNext() const {
    return DailyRewardsManager::ClaimedCount() < int(dailyRewardHolders.size());
}

void DailyRewardsWindow::Hide() {
    gameObject.SetActive(false);
    DailyRewardsManager::OnWindowClosed->Raise();
}

void DailyRewardsWindow::OnClaimButtonClick() {
    if (redraws || !HasNext()) return;
    const auto claim = [self = Ref<DailyRewardsWindow>(this), id = currentReward](bool forAd) {
        DailyRewardsManager::Claim(id, forAd);
        if (!self) return;
        self->redraws = true;
        self->StartRoutine(self->RedrawLater());
    };
    if (DailyRewardsManager::dailyRewardIsAble())
        claim(false);
    else if (DailyRewardsManager::dailyRewardForAdIsAble())
        AdsManager::ShowRewardedAd([claim] { claim(true); }, {}, "DailyRewardForAd", currentReward, true);
}

Routine DailyRewardsWindow::RedrawLater() {
    co_await Seconds(1);
    Redraw();
}

void DailyRewardsWindow::Redraw() {
    redraws = false;
    CheckDailyRewards();
    CheckClaimButton();
}

void DailyRewardsWindow::CheckDailyRewards() {
    const int claimed = DailyRewardsManager::ClaimedCount();
    for (int i = 0; i < int(dailyRewardHolders.size()); ++i)
        dailyRewardHolders[size_t(i)]->claimedIco->SetActive(i < claimed);
    if (HasNext()) currentReward = dailyRewardHolders[size_t(claimed)]->id;
}

void DailyRewardsWindow::CheckClaimButton() {
    const bool isFree = DailyRewardsManager::dailyRewardIsAble();
    const bool isDue = HasNext() && (isFree || DailyRewardsManager::dailyRewardForAdIsAble());
    claimButton->gameObject.SetActive(isDue);
    claimTxt->SetText(isFree ? "claim" : "claim next");
    adIco->SetActive(!isFree);
}

// Checks the button all the time, since a reward can become due at the start of a day or when the server's clock
// arrives.
void DailyRewardsWindow::Update() {
    if (!redraws) CheckClaimButton();
}

}  // namespace game
