#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/DateTime.h"

namespace game {

// Reads event dates as configuration files write them ("24.11.25"), and writes the texts that count down to them.
class DateConverter {
public:
    // Returns midnight of that day. For a text that is no date it logs an error and returns the current local time.
    static DateTime StringDateToDateTime(std::string_view dateString);
    // Writes what is left as "05:00" below an hour, longer times with hours and then days in front.
    static std::string GetTimeLeftToDate(DateTime startDate, bool useLocalTime);
    static std::string GetTimeLeft(float totalSeconds);

    // Write and read moments that are stored, so that any device and language can read them. The text has the offset of
    // the device's clock: "2026-06-01T14:00:00.2500000+02:00". The DateTime itself is in UTC.
    static std::string WriteMoment(DateTime utc);
    static std::optional<DateTime> ReadMoment(std::string_view text);  // empty if the text is no moment
};

// Writes minutes and seconds; the minutes may go beyond 60.
class TimeFormatter {
public:
    static std::string FormatTime(float timeInSeconds);  // "02:05"
};

}  // namespace game
