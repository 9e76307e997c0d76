#pragma once

#include "engine/base/Static.h"

namespace game {

// Measures how long a map takes to open.
class OptimizationLog {
public:
    static void StartTimer();
    static void StopTimer() { _timerStarted = false; }
    static bool IsRunning() { return *_timerStarted; }

private:
    static inline Static<double> _startTime{0.0};  // real time
    static inline Static<bool> _timerStarted{false};
};

}  // namespace game
