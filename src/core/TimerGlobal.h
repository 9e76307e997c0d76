#pragma once

#include <functional>
#include <string>

namespace game {

// A countdown that goes on while the game is closed. A timer that is made with the id of an earlier one continues it.
// If the time ran out meanwhile, the constructor calls `onFinished`.
class TimerGlobal {
public:
    TimerGlobal(std::string id, float durationMinutes, std::function<void()> onFinished);

    // Seconds that are left of a wait that began `passed` seconds ago. If the stored beginning lies further in the
    // future than the wait lasts, the clock was wrong then, and the wait is over at once.
    static double SecondsLeft(double passed, double wait);

    void StartNewTimer(std::string id, float durationMinutes, std::function<void()> onFinished);
    double RemainingTime() const;  // seconds; 0 when not running
    float SecondsLeft() const { return float(RemainingTime()); }
    std::string RemainingTimeFormatted() const;  // "25:03:04": hours, minutes, seconds
    float MinutesTotal() const { return _durationMinutes; }
    bool IsRunning() const { return isRunning; }
    // Call this every frame. At zero it ends the timer and calls `onFinished`, even if the timer was not running.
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
