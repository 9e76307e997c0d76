#include "engine/base/DateTime.h"

#include <chrono>
#include <cmath>
#include <cstdio>

namespace engine {

namespace {

using namespace std::chrono;

constexpr int64_t SecondsToMicroseconds = 1000000;
constexpr int64_t DayToMicroseconds = 86400 * SecondsToMicroseconds;

constexpr const char* monthNames[] = {"January", "February", "March",     "April",   "May",      "June",
                                      "July",    "August",   "September", "October", "November", "December"};
constexpr const char* dayNames[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

int64_t DayNumber(int64_t microseconds) {
    return microseconds >= 0 ? microseconds / DayToMicroseconds
                             : -((-microseconds + DayToMicroseconds - 1) / DayToMicroseconds);
}
year_month_day Calendar(int64_t microseconds) { return year_month_day(sys_days(days(DayNumber(microseconds)))); }

// Number of equal letters at the start of a pattern.
size_t Run(std::string_view pattern) {
    size_t length = 1;
    while (length < pattern.size() && pattern[length] == pattern[0]) ++length;
    return length;
}

bool IsField(char letter) { return std::string_view("dMyHhmsft").find(letter) != std::string_view::npos; }

}  // namespace

DateTime DateTime::FromParts(int year, int month, int day, int hour, int minute, int second) {
    DateTime moment;
    const auto date = sys_days(std::chrono::year(year) / month / day);
    moment.microseconds = int64_t(date.time_since_epoch().count()) * DayToMicroseconds +
                          (int64_t(hour) * 3600 + minute * 60 + second) * SecondsToMicroseconds;
    return moment;
}

DateTime DateTime::FromUnixSeconds(double seconds) { return DateTime().AddSeconds(seconds); }

DateTime DateTime::SystemUtc() {
    DateTime moment;
    moment.microseconds = duration_cast<std::chrono::microseconds>(system_clock::now().time_since_epoch()).count();
    return moment;
}

int DateTime::Year() const { return int(Calendar(microseconds).year()); }
int DateTime::Month() const { return int(unsigned(Calendar(microseconds).month())); }
int DateTime::Day() const { return int(unsigned(Calendar(microseconds).day())); }
int DateTime::Hour() const { return int((microseconds - Date().microseconds) / (3600 * SecondsToMicroseconds)); }
int DateTime::Minute() const { return int((microseconds - Date().microseconds) / (60 * SecondsToMicroseconds) % 60); }
int DateTime::Second() const { return int((microseconds - Date().microseconds) / SecondsToMicroseconds % 60); }
int DateTime::Millisecond() const { return int((microseconds - Date().microseconds) / 1000 % 1000); }
int DateTime::DayOfWeek() const { return int(weekday(sys_days(days(DayNumber(microseconds)))).c_encoding()); }

DateTime DateTime::Date() const {
    DateTime midnight;
    midnight.microseconds = DayNumber(microseconds) * DayToMicroseconds;
    return midnight;
}

DateTime DateTime::AddSeconds(double seconds) const {
    DateTime moment = *this;
    moment.microseconds += std::llround(seconds * 1e6);
    return moment;
}

std::string DateTime::Format(std::string_view pattern) const {
    std::string text;
    auto number = [&](int value, size_t digits) {
        char buffer[16];
        std::snprintf(buffer, sizeof buffer, "%0*d", int(digits), value);
        text += buffer;
    };
    while (!pattern.empty()) {
        const char letter = pattern[0];
        if (letter == '\'') {
            const size_t end = pattern.find('\'', 1);
            text += pattern.substr(1, end == std::string_view::npos ? end : end - 1);
            pattern.remove_prefix(end == std::string_view::npos ? pattern.size() : end + 1);
            continue;
        }
        if (!IsField(letter)) {
            text += letter;
            pattern.remove_prefix(1);
            continue;
        }
        const size_t run = Run(pattern);
        const std::string_view day = dayNames[DayOfWeek()], month = monthNames[Month() - 1];
        switch (letter) {
            case 'd': run <= 2 ? number(Day(), run) : void(text += run == 3 ? day.substr(0, 3) : day); break;
            case 'M': run <= 2 ? number(Month(), run) : void(text += run == 3 ? month.substr(0, 3) : month); break;
            case 'y': run <= 2 ? number(Year() % 100, run) : number(Year(), run); break;
            case 'H': number(Hour(), run); break;
            case 'h': number((Hour() + 11) % 12 + 1, run); break;
            case 'm': number(Minute(), run); break;
            case 's': number(Second(), run); break;
            case 'f': {
                int fraction = Millisecond();
                for (size_t digits = run; digits < 3; ++digits) fraction /= 10;
                number(fraction, run);
                break;
            }
            case 't': text += std::string_view(Hour() < 12 ? "AM" : "PM").substr(0, run); break;
        }
        pattern.remove_prefix(run);
    }
    return text;
}

std::optional<DateTime> DateTime::Parse(std::string_view text, std::string_view pattern) {
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, milliseconds = 0;
    while (!pattern.empty()) {
        const char letter = pattern[0];
        if (letter == '\'') {  // quoted text stands for itself
            pattern.remove_prefix(1);
            while (!pattern.empty() && pattern[0] != '\'') {
                if (text.empty() || text[0] != pattern[0]) return {};
                text.remove_prefix(1);
                pattern.remove_prefix(1);
            }
            if (!pattern.empty()) pattern.remove_prefix(1);
            continue;
        }
        if (!IsField(letter)) {
            if (text.empty() || text[0] != letter) return {};
            text.remove_prefix(1);
            pattern.remove_prefix(1);
            continue;
        }
        const size_t run = Run(pattern);
        pattern.remove_prefix(run);
        // One letter takes one or two digits, more letters exactly as many.
        const size_t most = run == 1 ? 2 : run;
        size_t digits = 0;
        int value = 0;
        while (digits < most && digits < text.size() && text[digits] >= '0' && text[digits] <= '9')
            value = value * 10 + (text[digits++] - '0');
        if (digits == 0 || (run > 1 && digits != run)) return {};
        text.remove_prefix(digits);
        switch (letter) {
            case 'd': day = value; break;
            case 'M': month = value; break;
            case 'y': year = run <= 2 ? (value < 50 ? 2000 : 1900) + value : value; break;
            case 'H': hour = value; break;
            case 'm': minute = value; break;
            case 's': second = value; break;
            case 'f':
                for (size_t i = digits; i < 3; ++i) value *= 10;
                milliseconds = value;
                break;
            default: return {};
        }
    }
    const auto date = std::chrono::year(year) / month / day;
    if (!text.empty() || !date.ok() || hour > 23 || minute > 59 || second > 59) return {};
    return FromParts(year, month, day, hour, minute, second).AddSeconds(milliseconds / 1000.0);
}

std::optional<DateTime> DateTime::ParseIso(std::string_view text) {
    if (text.size() < 10) return {};
    if (text.size() == 10) return Parse(text, "yyyy-MM-dd");
    if (text.size() < 19 || (text[10] != 'T' && text[10] != ' ')) return {};
    auto moment =
        Parse(std::string(text.substr(0, 10)) + 'T' + std::string(text.substr(11, 8)), "yyyy-MM-dd'T'HH:mm:ss");
    if (!moment) return {};
    text.remove_prefix(19);
    if (!text.empty() && text[0] == '.') {
        double scale = 0.1, fraction = 0;
        text.remove_prefix(1);
        while (!text.empty() && text[0] >= '0' && text[0] <= '9') {
            fraction += (text[0] - '0') * scale;
            scale /= 10;
            text.remove_prefix(1);
        }
        moment = moment->AddSeconds(fraction);
    }
    if (text.empty() || text == "Z") return moment;
    const auto offset = Parse(text.substr(1), text.size() == 6 ? "HH:mm" : "HHmm");
    if (!offset || (text[0] != '+' && text[0] != '-')) return {};
    const double seconds = offset->Hour() * 3600 + offset->Minute() * 60;
    return moment->AddSeconds(text[0] == '+' ? -seconds : seconds);
}

}  // namespace engine
