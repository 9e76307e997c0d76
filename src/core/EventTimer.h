#pragma once

#include <string>

#include "engine/base/Clock.h"
#include "engine/base/DateTime.h"
#include "engine/base/Event.h"

namespace game {

namespace Logic {

// Something that has to be called every frame.
class ITickable {
public:
    virtual ~ITickable() = default;
    virtual void Tick() = 0;
};

// Counts down to the end of a seasonal event, which lasts some days from a calendar date, by the device's local clock.
class EventTimer : public ITickable {
public:
    Event<> OnTimerFinished;

    void Initialize(const std::string& eventName, std::string_view startDate, int durationInDays);
    void Tick() override;
    bool IsActivated() const { return isActivated; }
    bool Finished() const { return finished; }
    int DaysLeft() const { return int(int64_t(_endDateTime - engine::Time().LocalDate()) / 86400); }  // full days
    // Returns "2d 0h 5m " with days left, " 3h 20m 9s" on the last day.
    std::string GetRemainingTime_DHM() const;

private:
    DateTime _endDateTime;
    bool isActivated = false;
    bool finished = false;
};

}  // namespace Logic

}  // namespace game
