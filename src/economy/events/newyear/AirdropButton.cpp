#include "economy/events/newyear/AirdropButton.h"

#include "core/DateConverter.h"
#include "economy/events/newyear/NYEventHandler.h"
#include "services/AdsManager.h"

namespace game::NYEvent2025 {

void AirdropButton::Wake() {
    _button->OnClick.Add(*this, &AirdropButton::Click);
    if (NYEventHandler* event = NYEventHandler::Instance()) event->airdrops->SetAirdropButton(*this);
    Hide();
}

void AirdropButton::SetCounting(bool on) {
    for (const auto& object : _timerFinishedTimerObjects) object->SetActive(!on);
    for (const auto& object : _timerActiveTimerObjects) object->SetActive(on);
    _rvEnabled = on;
}

void AirdropButton::RedrawTimerUI(float secondsLeft) { _timerText->SetText(TimeFormatter::FormatTime(secondsLeft)); }

void AirdropButton::Click() {
    NYEventHandler* event = NYEventHandler::Instance();
    if (!event) return;
    if (!_rvEnabled) return event->airdrops->ShowPointer(_pointerDuration);
    const auto skip = [] {
        if (NYEventHandler* event = NYEventHandler::Instance()) event->airdrops->FinishTimerInstantly();
    };
    AdsManager::ShowRewardedAd(skip, {}, "Skip", "AirdropTimer", false);
}

}  // namespace game::NYEvent2025
