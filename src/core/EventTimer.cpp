/*
 * Works out the end of an event once and compares the local clock with it on every Tick.
 * OnTimerFinished fires at most once per Initialize.
 */
#include "core/EventTimer.h"

#include <algorithm>

#include "core/DateConverter.h"

namespace game {

namespace Logic {

void EventTimer::Initialize(const std::string& /*eventName*/, std::string_view startDate, int durationInDays) {
    // Three days from "01.12.25" end at midnight when 04.12.25 begins.
    _endDateTime = DateConverter::StringDateToDateTime(startDate).AddDays(durationInDays);
    finished = engine::Time().LocalDate() >= _endDateTime;
    // For an event that is already over, only listeners added before Initialize hear of it.
    if (finished) OnTimerFinished();
    isActivated = true;
}

void EventTimer::Tick() {
    if (!isActivated || finished || engine::Time().LocalDate() < _endDateTime) return;
    finished = true;
    OnTimerFinished();
}

std::string EventTimer::GetRemainingTime_DHM() const {
    const auto seconds = int64_t(_endDateTime - engine::Time().LocalDate());
    const int days = DaysLeft();
    auto part = [](int64_t number, const char* unit) { return std::to_string(std::max<int64_t>(0, number)) + unit; };
    return (days >= 1 ? part(days, "d") : "") + " " + part(seconds / 3600 % 24, "h") + " " +
           part(seconds / 60 % 60, "m") + " " + (days < 1 ? part(seconds % 60, "s") : "");
}

}  // namespace Logic

}  // namespace game
