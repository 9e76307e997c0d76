/*
 * Converts between dates, spans of seconds and texts. Both countdowns share one writer, which
 * drops fractions of a second, and the current time comes from the engine's clock.
 */
#include "core/DateConverter.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "core/LoggerHelper.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"

namespace game {

namespace {

std::string TwoDigits(int64_t number) { return (number < 10 ? "0" : "") + std::to_string(number); }

std::string Countdown(double span) {
    const auto seconds = int64_t(span);
    // Larger units are put in front only once they are reached: 300 gives "05:00", and 93784 gives
    // "01:02:03:04", one day, two hours, three minutes and four seconds.
    std::string text = TwoDigits(seconds / 60 % 60) + ":" + TwoDigits(seconds % 60);
    if (seconds >= 3600) text = TwoDigits(seconds / 3600 % 24) + ":" + text;
    if (seconds >= 86400) text = TwoDigits(seconds / 86400) + ":" + text;
    return text;
}

}  // namespace

DateTime DateConverter::StringDateToDateTime(std::string_view dateString) {
    if (auto date = DateTime::Parse(dateString, "dd.MM.yy")) return *date;
    Log::Error("Date format is incorrect.");
    return Time().LocalDate();
}

std::string DateConverter::GetTimeLeftToDate(DateTime startDate, bool useLocalTime) {
    const DateTime now = useLocalTime ? Time().LocalDate() : Time().UtcDate();
    // A date that is reached exactly counts as past too.
    if (now >= startDate) {
        constexpr auto pattern = "MM/dd/yyyy HH:mm:ss";
        LoggerHelper::LogError("[DateConverter] Start date is in the past. StartDate: " +
                               startDate.Date().Format(pattern) + ", Current date: " + now.Date().Format(pattern));
        return "00:00:00:00";
    }
    return Countdown(startDate - now);
}

std::string DateConverter::GetTimeLeft(float totalSeconds) { return Countdown(std::max(0.0f, totalSeconds)); }

std::string DateConverter::WriteMoment(DateTime utc) {
    // The two clock readings happen one after the other, so their difference can be slightly off.
    // Rounding to whole minutes removes that: 7199.99 seconds become 120 minutes.
    const auto minutes = int64_t(std::lround((Time().LocalDate() - Time().UtcDate()) / 60));
    const std::string offset = TwoDigits(std::abs(minutes) / 60) + ":" + TwoDigits(std::abs(minutes) % 60);
    // Three decimals plus "0000" make the seven of the stored form. The sign is written
    // separately, so -90 minutes become "-01:30".
    return utc.AddSeconds(double(minutes) * 60).Format("yyyy-MM-dd'T'HH:mm:ss.fff") + "0000" +
           (minutes < 0 ? "-" : "+") + offset;
}

std::optional<DateTime> DateConverter::ReadMoment(std::string_view text) { return DateTime::ParseIso(text); }

std::string TimeFormatter::FormatTime(float timeInSeconds) {
    // 3725 seconds give "62:05".
    const auto seconds = int64_t(std::max(0.0f, timeInSeconds));
    return TwoDigits(seconds / 60) + ":" + TwoDigits(seconds % 60);
}

}  // namespace game
