#pragma once

#include <functional>
#include <string>

namespace game {

// A countdown that goes on while the game is closed. Made anew with the same id, it continues; one that ran out
// meanwhile finishes inside the constructor.
class TimerGlobal {
public:
    TimerGlobal(std::string id, float durationMinutes, std::function<void()> onFinished);

    // What is left of a wait that began so many seconds ago. Whoever remembers a beginning that lies further ahead than
    // the wait lasts had a clock that went wrong: what he waits for is due at once.
    static double SecondsLeft(double passed, double wait);

    void StartNewTimer(std::string id, float durationMinutes, std::function<void()> onFinished);
    double RemainingTime() const;  // seconds; 0 when not running
    float SecondsLeft() const { return float(RemainingTime()); }
    std::string RemainingTimeFormatted() const;  // "25:03:04": hours, minutes, seconds
    float MinutesTotal() const { return _durationMinutes; }
    bool IsRunning() const { return isRunning; }
    // Call every frame. At zero it ends the timer and calls back, also when it was not running.
    void Tick();
    std::string GetPrefsKey() const { return "CountdownTimer_" + _id; }

private:
    void LoadOrStart();

    std::string _id;
    float _durationMinutes;
    std::function<void()> _onFinished;
    bool isRunning = false;
};

}  // namespace game
