#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Event.h"

namespace game {

namespace Logic {

// A countdown in real seconds that ends with the run of the game.
class TimerLocal {
public:
    Event<> OnTimerFinished;
    float CurrentTime = 0;  // seconds left
    float Time = 0;         // seconds that the countdown began with

    void StartNew(float seconds);
    void Tick();
    void Stop() { _isRunning = false; }
    bool Finished() const { return CurrentTime <= 0; }
    bool IsRunning() const { return _isRunning; }
    int GetTimeSec() const;
    void SetCurrentTime(float seconds) { CurrentTime = seconds; }  // the next tick of a running timer overwrites it

private:
    double _startTime = 0;
    bool _isRunning = false;
};

}  // namespace Logic

}  // namespace game
