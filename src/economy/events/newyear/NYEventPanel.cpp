#include "economy/events/newyear/NYEventPanel.h"

#include "core/Format.h"
#include "economy/events/newyear/NYEventHandler.h"
#include "services/AdsManager.h"

namespace game::NYEvent2025 {

// --- A reward ---

void NYGetRewardButton::Initialize(std::function<void()> onRewardClaimed) {
    _onRewardClaimed = std::move(onRewardClaimed);
    _button->OnClick.Add(*this, &NYGetRewardButton::OnClick);
    UpdateButtonState();
}

void NYGetRewardButton::UpdateButtonState() {
    using enum NYRewardButtonState;
    const int claimed = NYEventHandler::Instance()->rewards->GetClaimedRewardsCount();
    SetButtonState(_index == claimed ? Active : _index < claimed ? Claimed : Locked);
}

void NYGetRewardButton::SetButtonState(NYRewardButtonState state) {
    _buttonState = state;
    const bool active = state == NYRewardButtonState::Active;
    _buttonImage->color = active ? _activeStateButtonColor : _lockedStateButtonColor;
    _button->SetInteractable(active);
    for (const auto& object : _activeUI) object->SetActive(active);
    for (const auto& object : _claimedUI) object->SetActive(state == NYRewardButtonState::Claimed);
    if (active) ShowWatched();
}

void NYGetRewardButton::ShowWatched() {
    const auto& rewards = *NYEventHandler::Instance()->rewards;
    if (rewards.GetRewardData(_index).RewardCostType == NYRewardCostType::RV && rewards.WatchedRV() > 0)
        _priceText->SetText(rewards.GetRVCountText(_index) + " ads");
}

bool NYGetRewardButton::CanBeClaimed() const { return NYEventHandler::Instance()->rewards->CanClaimReward(_index); }

void NYGetRewardButton::OnClick() {
    if (_buttonState != NYRewardButtonState::Active) return;
    if (CanBeClaimed()) return Claim();
    const NYEventRewardData& reward = NYEventHandler::Instance()->rewards->GetRewardData(_index);
    if (reward.RewardCostType != NYRewardCostType::RV) return;
    const Ref<NYGetRewardButton> self(this);
    const auto watched = [self] {
        if (self) self->OnVideoWatched();
    };
    AdsManager::ShowRewardedAd(watched, {}, "NY_Reward_", reward.RewardId, false);
}

void NYGetRewardButton::OnVideoWatched() {
    NYEventHandler::Instance()->rewards->AddWatchedRV();
    ShowWatched();
    if (CanBeClaimed()) Claim();
}

void NYGetRewardButton::Claim() {
    NYEventHandler::Instance()->rewards->GetReward(_index);
    SetButtonState(NYRewardButtonState::Claimed);
    _onRewardClaimed();
}

// --- The panel ---

void NYEventPanel::Wake() {
    Hide();
    _openPanelButtonContainer->SetActive(false);
    NYEventHandler::OnEventFinished->Add(*this, &NYEventPanel::HideEventUI);
    NYEventHandler::OnEventActivatedByConfig->Add(*this, &NYEventPanel::OnActivated);
    if (NYEventHandler::IsRunning()) OnActivated();
}

void NYEventPanel::OnActivated() {
    if (!std::exchange(_initialized, true)) Bind();
    _openPanelButtonContainer->SetActive(true);
}

void NYEventPanel::Bind() {
    _openPanelButton->OnClick.Add(*this, &NYEventPanel::Show);
    _closeButton->OnClick.Add(*this, &NYEventPanel::Hide);
    for (const auto& button : _getRewardButtons) button->Initialize([this] { UpdateRewardButtonsState(); });
    NYEventHandler::Instance()->Snowballs.Changed.Add(*this, &NYEventPanel::RedrawSnowballsCounter);
    RedrawSnowballsCounter();
}

void NYEventPanel::HideEventUI() {
    _openPanelButtonContainer->SetActive(false);
    Hide();
}

void NYEventPanel::RedrawSnowballsCounter() {
    _snowballsCounter->SetText(Format("{0}", NYEventHandler::Instance()->Snowballs.Count));
}

void NYEventPanel::UpdateRewardButtonsState() {
    for (const auto& button : _getRewardButtons) button->UpdateButtonState();
}

void NYTimerUI::Update() {
    if (!NYEventHandler::IsRunning()) return;
    const Logic::EventTimer& timer = NYEventHandler::Instance()->EventTimer;
    constexpr int season = 100;  // days
    _timerText->SetText(timer.DaysLeft() < season ? timer.GetRemainingTime_DHM() : "");
}

}  // namespace game::NYEvent2025
