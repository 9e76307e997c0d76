#include "economy/events/blackfriday/BlackFridayRewardsPanel.h"

#include <algorithm>

#include "core/DateConverter.h"
#include "core/Glyphs.h"
#include "economy/events/EventsScreens.h"
#include "economy/skins/PlayerSkinManager.h"
#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"
#include "engine/base/Scenes.h"
#include "services/AnalticsManager.h"

namespace game::Logic::BlackFridayEvent::UI {

// --- One reward ---

void BlackFridayRewardItemUI::Initialize(const Reward& reward, std::function<void()> onClaim) {
    PlayTime = reward.PlayTime;
    Id = reward.Id;
    _nameText->SetText(reward.Name);
    _icon->sprite = Glyph(reward.Icon);
    EventsScreens::ShowReward(*_icon, reward.Id);
    _claimButton->OnClick.Add(*this, std::move(onClaim));
}

void BlackFridayRewardItemUI::RedrawTimer(float secondsLeft, const std::string& text) {
    if (IsUnlocked || IsClaimed) return;
    _timerText->SetText(text);
    _progressImage->fillAmount = 1 - secondsLeft / PlayTime;
}

void BlackFridayRewardItemUI::SetUnlocked(bool on) {
    IsUnlocked = on;
    RedrawUI();
}

void BlackFridayRewardItemUI::SetClaimed(bool on) {
    if (std::exchange(IsClaimed, on) != on) RedrawUI();
}

void BlackFridayRewardItemUI::RedrawUI() {
    const bool waits = !IsClaimed && !IsUnlocked;
    _claimButton->SetInteractable(IsUnlocked && !IsClaimed);
    _claimButtonText->SetText(IsClaimed ? "Claimed" : "Claim!");
    _claimButtonText->gameObject.SetActive(!waits);
    _timerText->gameObject.SetActive(waits);
    if (!waits) _progressImage->fillAmount = 1;
}

// --- The pop-up ---

void BlackFridayRewardPopup::Start() {
    _closeButton->OnClick.Add(*this, &BlackFridayRewardPopup::Hide);
    _claimButton->OnClick.Add(*this, [this] {
        if (_shown && _onClaim) _onClaim();
    });
}

void BlackFridayRewardPopup::Show(std::function<void()> onClaim, const Reward& reward) {
    // _shown may be wrong: the player's death closes windows without calling Hide
    if (_shown && _bg->ActiveSelf()) return;
    _shown = true;
    _onClaim = std::move(onClaim);
    _rewardPopupText->SetText(reward.Name);
    _rewardPopupIcon->sprite = Glyph(reward.Icon);
    EventsScreens::ShowReward(*_rewardPopupIcon, reward.Id);
    _bg->SetActive(true);
    Tweens::Kill(*_popupContent);
    _popupContent->SetLocalScale(Vector3::One * 0.25f);
    Tweens::Scale(*_popupContent, 1, 0.4f).Ease(Ease::OutBack).RealTime();
}

void BlackFridayRewardPopup::Hide() {
    if (!std::exchange(_shown, false)) return;
    Tweens::Kill(*_popupContent);
    Tweens::Scale(*_popupContent, 0, 0.3f).Ease(Ease::InBack).RealTime().OnComplete([this] { _bg->SetActive(false); });
}

// --- The button ---

void BlackFridayRewardsButton::OnEnable() {
    if (GetScenes().Find("KelvaryRoom")) Hide();
}

void BlackFridayRewardsButton::SwitchNotification(bool on) {
    if (std::exchange(_shownNotification, on) == on) return;
    for (const auto& part : _notification) part->SetActive(on);
}

// --- The panel ---

void BlackFridayRewardsPanel::Start() {
    const BlackFridayEventHandler* event = BlackFridayEventHandler::Instance();
    if (!event) return gameObject.SetActive(false);
    _eventStatus = event->GetEventStatus();
    _lastStatusCheckTime = Time().RealNow();
    if (_eventStatus != EventStatus::Running) return Hide();
    Bind();
    _lastUpdateTime = Time().RealNow();
}

void BlackFridayRewardsPanel::Update() {
    const double now = Time().RealNow();
    if (_eventStatus == EventStatus::Running) {
        if (!_initialized) Bind();
        if (now - _lastUpdateTime > 1) {
            _lastUpdateTime = now;
            RedrawTimers(false);
        }
    } else if (_eventStatus == EventStatus::Ended) {
        _blackFridayRewardsButton->Hide();
        _rewardPopup->Hide();
        Hide();
        return gameObject.SetActive(false);
    }
    if (now - _lastStatusCheckTime > 1) {
        _lastStatusCheckTime = now;
        _eventStatus = BlackFridayEventHandler::Instance()->GetEventStatus();
    }
}

void BlackFridayRewardsPanel::Bind() {
    _initialized = true;
    for (auto* item : _content->GetComponentsInChildren<BlackFridayRewardItemUI>(true)) _items.emplace_back(item);
    const BlackFridayEventHandler& event = *BlackFridayEventHandler::Instance();
    const std::vector<Reward>& rewards = event.Config().RewardsData;
    for (size_t i = 0; i < std::min(rewards.size(), _items.size()); ++i)
        _items[i]->Initialize(rewards[i], [this, reward = rewards[i]] { OpenRewardPopup(reward); });
    _closeButton->OnClick.Add(*this, &BlackFridayRewardsPanel::Hide);
    _blackFridayRewardsButton->Initialize([this] { Show(); });
    _blackFridayRewardsButton->Show();
    for (const auto& item : _items)
        if (event.IsRewardClaimed(item->Id)) item->SetClaimed(true);
    RedrawTimers(true);
}

void BlackFridayRewardsPanel::RedrawTimers(bool initialize) {
    const BlackFridayEventHandler& event = *BlackFridayEventHandler::Instance();
    _timerText->SetText("Ends in: <color=red>" + event.GetTimeLeftToEnd() + "</color>");
    for (const auto& item : _items) {
        if (item->IsUnlocked) continue;
        const float left = item->PlayTime - event.PlayTime;
        item->RedrawTimer(left, DateConverter::GetTimeLeft(left));
        if (left <= 0 || initialize) item->SetUnlocked(left <= 0);
    }
    RedrawBadge();
}

void BlackFridayRewardsPanel::RedrawBadge() {
    _blackFridayRewardsButton->SwitchNotification(
        std::ranges::any_of(_items, [](const auto& item) { return item->IsUnlocked && !item->IsClaimed; }));
}

void BlackFridayRewardsPanel::OpenRewardPopup(const Reward& reward) {
    _rewardPopup->Show([this, reward] { ClaimReward(reward); }, reward);
}

void BlackFridayRewardsPanel::ClaimReward(const Reward& reward) {
    const auto item = std::ranges::find_if(_items, [&](const auto& each) { return each->Id == reward.Id; });
    const auto place = item == _items.end() ? 0 : item - _items.begin() + 1;
    if (place > 0) (*item)->SetClaimed(true);
    BlackFridayEventHandler::Instance()->AddClaimedReward(reward.Id);
    RedrawBadge();
    _rewardPopup->Hide();
    if (reward.IsSkin)
        for (const auto category : {PlayerSkinManager::Category::Skins, PlayerSkinManager::Category::Weapon,
                                    PlayerSkinManager::Category::Physgun, PlayerSkinManager::Category::Crowbar})
            PlayerSkinManager::WearReward(category, reward.Id);
    AnalticsManager::SendEvent("blackfriday_reward", std::to_string(place));
}

}  // namespace game::Logic::BlackFridayEvent::UI
