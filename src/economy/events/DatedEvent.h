#pragma once

#include <string>

#include "economy/events/EventStatus.h"
#include "engine/base/DateTime.h"

namespace game {

// The base of all events that last from one date to another. Both dates are included.
class DatedEvent {
public:
    using EventStatus = Logic::BlackFridayEvent::EventStatus;

    DateTime StartDate, EndDate;
    bool useLocalTime = true;  // true: the dates are in the player's local time; false: in UTC

    static EventStatus GetEventStatus(DateTime start, DateTime end, DateTime now);

    EventStatus GetEventStatus() const;
    bool IsEventRunning() const { return GetEventStatus() == EventStatus::Running; }
    std::string GetTimeLeftToStart() const;  // "12:04:59"
    std::string GetTimeLeftToEnd() const;
};

}  // namespace game
