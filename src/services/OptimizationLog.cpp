#include "services/OptimizationLog.h"

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/base/Clock.h"

namespace game {

void OptimizationLog::StartTimer() {
    _startTime = Time().RealNow();
    _timerStarted = true;
}

}  // namespace game
