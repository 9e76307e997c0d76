#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/Forward.h"

namespace engine {

// A moment in the Gregorian calendar, to the microsecond, without a time zone of its own.
class DateTime {
public:
    DateTime() = default;
    static DateTime FromParts(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static DateTime FromUnixSeconds(double seconds);
    static DateTime SystemUtc();  // for main() only: the game asks Time()

    double UnixSeconds() const { return double(microseconds) / 1e6; }
    int Year() const;
    int Month() const;  // 1 to 12
    int Day() const;    // 1 to 31
    int Hour() const;
    int Minute() const;
    int Second() const;
    int Millisecond() const;
    int DayOfWeek() const;  // 0 is Sunday
    DateTime Date() const;  // midnight at the beginning of this day

    DateTime AddSeconds(double seconds) const;
    DateTime AddDays(double days) const { return AddSeconds(days * 86400); }
    // Seconds from `other` to this.
    double operator-(DateTime other) const { return double(microseconds - other.microseconds) / 1e6; }
    auto operator<=>(const DateTime&) const = default;

    // Patterns of d dd ddd dddd M MM MMM MMMM yy yyyy H HH h hh m mm s ss f ff fff tt, 'quoted' and other text,
    // in the invariant form: "dd.MM.yy HH:mm".
    std::string Format(std::string_view pattern) const;
    // Returns nothing unless the whole text follows the pattern and names a real moment.
    static std::optional<DateTime> Parse(std::string_view text, std::string_view pattern);
    // Reads ISO 8601 ("2026-03-01T12:30:00.25Z"). An offset such as +02:00 is applied.
    static std::optional<DateTime> ParseIso(std::string_view text);

private:
    int64_t microseconds = 0;  // since 1970
};

}  // namespace engine
