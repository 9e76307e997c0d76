#include "player/UiTimer.h"

#include "core/Format.h"
#include "engine/base/Coroutine.h"

namespace game {

void UiTimer::SetTimer(int seconds, std::function<void()> onFinished, std::string_view title, std::string_view message,
                       bool resetLastTimer) {
    timerObject->SetActive(true);
    additionalMessageTxt->SetText(message);
    titleTxt->SetText(title);
    if (resetLastTimer) StopRoutine(timerRoutine);
    timerRoutine = StartRoutine(Count(seconds, std::move(onFinished)));
}

void UiTimer::Hide() {
    StopRoutine(timerRoutine);
    timerObject->SetActive(false);
}

Routine UiTimer::Count(int seconds, std::function<void()> onFinished) {
    for (int second = seconds; second >= 0; --second) {
        UpdateTimer(second);
        co_await Seconds(1);
    }
    timerObject->SetActive(false);
    if (onFinished) onFinished();
}

void UiTimer::UpdateTimer(int second) { timerTxt->SetText(Format(second > 9 ? "00:{0}" : "00:0{0}", second)); }

}  // namespace game
