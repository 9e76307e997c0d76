#pragma once

#include <functional>
#include <string>

#include "engine/base/Clock.h"
#include "engine/base/Event.h"

namespace game {

// A countdown that goes on while the game is closed. Made anew with the same id, it continues; one that ran out
// meanwhile finishes inside the constructor.
class TimerGlobal {
public:
    TimerGlobal(std::string id, float durationMinutes, std::function<void()> onFinished);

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

namespace Logic {

// A countdown of real seconds within one run.
class TimerLocal {
public:
    Event<> OnTimerFinished;
    float CurrentTime = 0;  // seconds left
    float Time = 0;         // seconds that it was started with

    void StartNew(float seconds);
    void Tick();
    void Stop() { _isRunning = false; }
    bool Finished() const { return CurrentTime <= 0; }
    bool IsRunning() const { return _isRunning; }
    int GetTimeSec() const;
    void SetCurrentTime(float seconds) { CurrentTime = seconds; }  // until the next tick of a running timer

private:
    double _startTime = 0;
    bool _isRunning = false;
};

class ITickable {
public:
    virtual ~ITickable() = default;
    virtual void Tick() = 0;
};

// A seasonal event that lasts some days from a calendar date, by the device's local clock.
class EventTimer : public ITickable {
public:
    Event<> OnTimerFinished;

    void Initialize(std::string eventName, std::string_view startDate, int durationInDays);
    void Tick() override;
    bool IsActivated() const { return isActivated; }
    bool Finished() const { return finished; }
    // "2d 0h 5m " with days left, " 3h 20m 9s" on the last one.
    std::string GetRemainingTime_DHM() const;

private:
    std::string _eventName;
    DateTime _startDateTime, _endDateTime;
    int _durationInDays = 0;
    bool isActivated = false;
    bool finished = false;
};

namespace Common {

// A date in a configuration.
struct Date {
    int Day = 0, Month = 0, Year = 0, Hour = 0, Minute = 0;
};

}  // namespace Common

}  // namespace Logic

}  // namespace game
