#include "economy/events/DatedEvent.h"

#include "core/DateConverter.h"
#include "engine/base/Clock.h"

namespace game {

DatedEvent::EventStatus DatedEvent::GetEventStatus(DateTime start, DateTime end, DateTime now) {
    if (now < start) return EventStatus::Waiting;
    return now <= end ? EventStatus::Running : EventStatus::Ended;
}

DatedEvent::EventStatus DatedEvent::GetEventStatus() const {
    return GetEventStatus(StartDate, EndDate, useLocalTime ? Time().LocalDate() : Time().UtcDate());
}

std::string DatedEvent::GetTimeLeftToStart() const { return DateConverter::GetTimeLeftToDate(StartDate, useLocalTime); }
std::string DatedEvent::GetTimeLeftToEnd() const { return DateConverter::GetTimeLeftToDate(EndDate, useLocalTime); }

}  // namespace game
