#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/DateTime.h"

namespace game {

// Event dates as configuration writes them ("24.11.25"), and the texts that count down to them.
class DateConverter {
public:
    // Midnight of that day; the current local time, with an error in the log, for anything else.
    static DateTime StringDateToDateTime(std::string_view dateString);
    // "05:00" below an hour, then with hours, then with days in front.
    static std::string GetTimeLeftToDate(DateTime startDate, bool useLocalTime);
    static std::string GetTimeLeft(float totalSeconds);

    // Moments to be stored, with the offset of the device's clock, so that any device and language reads them:
    // "2026-06-01T14:00:00.2500000+02:00". The moments themselves are UTC.
    static std::string WriteMoment(DateTime utc);
    static std::optional<DateTime> ReadMoment(std::string_view text);  // nothing for anything else
};

// A time on a clock face, with minutes that go beyond 60.
class TimeFormatter {
public:
    static std::string FormatTime(float timeInSeconds);  // "02:05"
};

}  // namespace game
