#pragma once

#include <functional>
#include <vector>

#include "economy/events/blackfriday/BlackFridayEventHandler.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game::Logic::BlackFridayEvent::UI {

using Reward = BlackFridayConfig::BlackFridayRewardData;

// One reward of the list, with the time that the player still has to play for it.
class BlackFridayRewardItemUI : public Component {
public:
    Ref<Image> _icon, _progressImage;
    Ref<Text> _nameText, _claimButtonText, _timerText;
    Ref<Button> _claimButton;

    std::string Id;
    float PlayTime = 0;
    bool IsUnlocked = false, IsClaimed = false;

    void Initialize(const Reward& reward, std::function<void()> onClaim);
    void RedrawTimer(float secondsLeft, const std::string& text);
    void SetUnlocked(bool on);
    void SetClaimed(bool on);

private:
    void RedrawUI();
};

// The window that shows one reward and lets the player claim it.
class BlackFridayRewardPopup : public Component {
public:
    Ref<GameObject> _bg;  // the whole window with its shade
    Ref<Transform> _popupContent;
    Ref<Text> _rewardPopupText;
    Ref<Image> _rewardPopupIcon;
    Ref<Button> _closeButton, _claimButton;

    void Show(std::function<void()> onClaim, const Reward& reward);
    void Hide();

    void Start() override;

private:
    bool _shown = false;
    std::function<void()> _onClaim;
};

// The button that opens the panel. Its badge shows that a reward can be claimed.
class BlackFridayRewardsButton : public Component {
public:
    Ref<Button> _button;
    std::vector<Ref<GameObject>> _notification;

    void Initialize(std::function<void()> onTap) { _button->OnClick.Add(*this, std::move(onTap)); }
    void Show() { gameObject.SetActive(true); }
    void Hide() { gameObject.SetActive(false); }
    void SwitchNotification(bool on);

    void OnEnable() override;

private:
    bool _shownNotification = false;
};

// The rewards of the Black Friday event on the play screen. Nothing of it is visible before and after the event.
class BlackFridayRewardsPanel : public Component {
public:
    Ref<GameObject> _content;
    Ref<BlackFridayRewardsButton> _blackFridayRewardsButton;
    Ref<Button> _closeButton;
    Ref<Text> _timerText;
    Ref<BlackFridayRewardPopup> _rewardPopup;

    void Show() { _content->SetActive(true); }
    void Hide() { _content->SetActive(false); }
    void OpenRewardPopup(const Reward& reward);
    void ClaimReward(const Reward& reward);

    void Start() override;
    void Update() override;

private:
    void Bind();
    void RedrawTimers(bool initialize);
    void RedrawBadge();

    std::vector<Ref<BlackFridayRewardItemUI>> _items;  // one for each reward
    EventStatus _eventStatus = EventStatus::None;
    double _lastUpdateTime = 0, _lastStatusCheckTime = 0;  // real time
    bool _initialized = false;
};

}  // namespace game::Logic::BlackFridayEvent::UI
