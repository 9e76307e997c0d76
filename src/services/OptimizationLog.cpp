#include "services/OptimizationLog.h"

#include "engine/base/Clock.h"

namespace game {

void OptimizationLog::StartTimer() {
    _startTime = Time().RealNow();
    _timerStarted = true;
}

}  // namespace game
