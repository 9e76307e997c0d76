#include "player/GlobalTimerDisplay.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"

namespace game {

void GlobalTimerDisplay::Start() {
    _currentTime = _checkTimeDelay;
    const Ref<GlobalTimerDisplay> display(this);
    if (_createTimerOnStart)
        _timer.emplace(_timerId, _timerMinutes, [display] {
            if (display) display->OnTimerFinished();
        });
}

void GlobalTimerDisplay::Update() {
    if (!_timer) return;
    if (_currentTime < _checkTimeDelay) {
        _currentTime += Time().Delta();
        return;
    }
    _timer->Tick();
    const std::string left = _timer->RemainingTimeFormatted();
    if (_time) _time->SetText(left);
    if (_timeMeshDisplay) _timeMeshDisplay->text = left;
    _currentTime = 0;
}

void GlobalTimerDisplay::OnTimerFinished() {
    if (!_timer || _timer->IsRunning() || !_autoRestartTimer || std::fmod(_timer->RemainingTime(), 60) >= 1) return;
    StopRoutine(restart);
    restart = StartRoutine(Restart());
}

Routine GlobalTimerDisplay::Restart() {
    co_await Seconds(1);
    const Ref<GlobalTimerDisplay> display(this);
    const std::function<void()> onFinished = [display] {
        if (display) display->OnTimerFinished();
    };
    _timer->StartNewTimer(_timerId, _timerMinutes, onFinished);
}

}  // namespace game
