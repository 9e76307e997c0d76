#pragma once

#include <vector>

#include "economy/events/newyear/NYEventConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game::NYEvent2025 {

// One reward of the reward track. The player can claim only the one after the last that he has.
class NYGetRewardButton : public Component {
public:
    enum class NYRewardButtonState { None, Active, Claimed, Locked };

    Ref<Button> _button;
    Ref<Image> _buttonImage;  // gets the colour of the state
    int _index = 0;           // place on the reward track, from 0
    Ref<Text> _priceText;
    std::vector<Ref<GameObject>> _claimedUI, _activeUI;
    Color _activeStateButtonColor, _lockedStateButtonColor;

    void Initialize(std::function<void()> onRewardClaimed);
    void UpdateButtonState();
    void SetButtonState(NYRewardButtonState state);
    NYRewardButtonState State() const { return _buttonState; }
    bool CanBeClaimed() const;

private:
    void OnClick();
    void OnVideoWatched();
    void ShowWatched();
    void Claim();

    NYRewardButtonState _buttonState = NYRewardButtonState::None;
    std::function<void()> _onRewardClaimed;
};

// The button that opens the reward track of the snowball event, and the track itself. Both are visible only while the
// event runs.
class NYEventPanel : public Component {
public:
    Ref<GameObject> _panel;
    std::vector<Ref<NYGetRewardButton>> _getRewardButtons;
    Ref<Button> _openPanelButton, _closeButton;
    Ref<Text> _snowballsCounter;
    Ref<GameObject> _openPanelButtonContainer;

    void Show() { _panel->SetActive(true); }
    void Hide() { _panel->SetActive(false); }
    void HideEventUI();
    void RedrawSnowballsCounter();
    void UpdateRewardButtonsState();

    void Wake() override;

private:
    void OnActivated();
    void Bind();

    bool _initialized = false;
};

// Shows how long the snowball event still runs, if it ends within 100 days.
class NYTimerUI : public Component {
public:
    Ref<Text> _timerText;

    void Update() override;
};

}  // namespace game::NYEvent2025
