#include "core/TimerLocal.h"

#include <cmath>

namespace game {

namespace Logic {

void TimerLocal::StartNew(float seconds) {
    CurrentTime = Time = seconds;
    _startTime = engine::Time().RealNow();
    _isRunning = true;
}

void TimerLocal::Tick() {
    if (!_isRunning || CurrentTime <= 0) return;
    CurrentTime = Time - float(engine::Time().RealNow() - _startTime);
    if (CurrentTime > 0) return;
    CurrentTime = 0;
    OnTimerFinished();
}

int TimerLocal::GetTimeSec() const { return int(std::nearbyint(CurrentTime)); }

}  // namespace Logic

}  // namespace game
