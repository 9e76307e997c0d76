#pragma once

#include <string>

#include "economy/events/EventStatus.h"
#include "engine/base/DateTime.h"

namespace game {

// What all events have in common that last from one date to another. Both belong to the event.
class DatedEvent {
public:
    using EventStatus = Logic::BlackFridayEvent::EventStatus;

    DateTime StartDate, EndDate;
    bool useLocalTime = true;  // the dates are those of the player's clock; otherwise of universal time

    static EventStatus GetEventStatus(DateTime start, DateTime end, DateTime now);

    EventStatus GetEventStatus() const;
    bool IsEventRunning() const { return GetEventStatus() == EventStatus::Running; }
    std::string GetTimeLeftToStart() const;  // "12:04:59"
    std::string GetTimeLeftToEnd() const;
};

}  // namespace game
