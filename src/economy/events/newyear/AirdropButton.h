#pragma once

#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace game::NYEvent2025 {

// Counts down to the next airdrop; a tap skips the wait. While a crate is on the map, a tap shows where it is.
class AirdropButton : public Component {
public:
    std::vector<Ref<GameObject>> _timerActiveTimerObjects, _timerFinishedTimerObjects;
    Ref<Text> _timerText;
    Ref<Button> _button;
    float _pointerDuration = 10;  // seconds

    void Show() { gameObject.SetActive(true); }
    void Hide() { gameObject.SetActive(false); }
    void EnableTimerActiveUI() { SetCounting(true); }
    void EnableTimerFinishedUI() { SetCounting(false); }
    void RedrawTimerUI(float secondsLeft);

    void Wake() override;

private:
    void SetCounting(bool on);
    void Click();

    bool _rvEnabled = false;  // the countdown runs, so a tap skips it
};

}  // namespace game::NYEvent2025
