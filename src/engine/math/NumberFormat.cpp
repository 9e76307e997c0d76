/*
 * Writes numbers by a pattern, working on decimal digits instead of on the value. Each
 * FormatNumber ends in Format, which gets a Decimal and the sign apart from it, splits the
 * pattern, rounds the digits and joins the text. Rounding sees only written digits, so 0.125 under
 * "0.00" gives 0.13.
 */
#include "engine/math/NumberFormat.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace engine {

namespace {

// A number as 0.DIGITS × 10^point, without its sign.
struct Decimal {
    // The highest digit comes first: 1250 can be "125" with point 4.
    std::string digits;
    int point = 0;

    // Keeps this many places behind the point.
    void RoundTo(int places) {
        // Counts the leading digits that stay. It is negative for tiny numbers: 0.004 has point
        // -2, so one place gives -1 and no digit is left.
        const int kept = point + places;
        if (kept >= int(digits.size())) return;
        const bool up = kept >= 0 && digits[kept] >= '5';
        digits.resize(std::max(kept, 0));
        if (!up) return;
        for (size_t i = digits.size(); i-- > 0;) {
            if (digits[i] != '9') {
                ++digits[i];
                return;
            }
            // A 9 that is rounded up becomes 0, and At reads 0 beyond the end anyway.
            digits.pop_back();
        }
        // The carry ran out at the front: 9.96 to one place ends as "1" with point 2, which is 10.
        digits = "1";
        ++point;
    }
    // The digit worth 10^power.
    char At(int power) const {
        const int index = point - 1 - power;
        return index >= 0 && index < int(digits.size()) ? digits[index] : '0';
    }
    bool IsZero() const { return digits.find_first_not_of('0') == std::string::npos; }
};

std::string Format(Decimal number, bool negative, std::string_view pattern) {
    const size_t first = pattern.find_first_of("0#");
    if (first == std::string_view::npos) return std::string(pattern);
    // The digits of the pattern reach to its last place; a point or comma in between belongs to them.
    size_t end = first, point = std::string_view::npos;
    bool groups = false;
    for (size_t i = first; i < pattern.size(); ++i) {
        if (pattern[i] == '0' || pattern[i] == '#') {
            end = i + 1;
        } else if (pattern[i] == '.' && point == std::string_view::npos) {
            point = i;
        } else if (pattern[i] != ',') {
            break;
        }
    }
    // In "0." the point follows the last digit place, so it is plain text.
    if (point != std::string_view::npos && point >= end) point = std::string_view::npos;
    const std::string_view whole = pattern.substr(first, std::min(point, end) - first);
    const std::string_view part = point == std::string_view::npos ? "" : pattern.substr(point + 1, end - point - 1);
    groups = whole.find(',') != std::string_view::npos;
    const size_t firstZero = whole.find('0');
    // Counts the places from the first 0 on: 1 for "#,##0", 4 for "0,000".
    const int leastWhole =
        firstZero == std::string_view::npos
            ? 0
            : int(std::count_if(whole.begin() + firstZero, whole.end(), [](char c) { return c != ','; }));
    const int leastPart = int(part.rfind('0') + 1);  // 0 when there is none

    // Must come before rounding: 0.256 under "0%" becomes 25.6 and then 26%.
    if (pattern.find('%') != std::string_view::npos) number.point += 2;
    number.RoundTo(int(part.size()));
    // Drops the sign of a number rounded away, such as -0.001 under "0.00". The reset also moves
    // the point, so that zero under "#" shows no digit.
    if (number.IsZero()) {
        number = {};
        negative = false;
    }

    std::string text;
    for (int power = std::max(number.point, leastWhole) - 1; power >= 0; --power) {
        text += number.At(power);
        if (groups && power > 0 && power % 3 == 0) text += ',';
    }
    std::string places;
    // Writes all places first, then drops zeros that are not required: 2.5 under "0.0##" goes from
    // 2.500 to 2.5.
    for (int i = 1; i <= int(part.size()); ++i) places += number.At(-i);
    while (int(places.size()) > leastPart && places.back() == '0') places.pop_back();
    if (!places.empty()) text += '.' + places;
    return (negative ? "-" : "") + std::string(pattern.substr(0, first)) + text + std::string(pattern.substr(end));
}

std::string FormatReal(double value, int precision, std::string_view pattern) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    char text[40];
    std::snprintf(text, sizeof text, "%.*e", precision - 1, std::abs(value));  // "1.2500e+03"
    const std::string_view written = text;
    const size_t exponent = written.find('e');
    std::string digits(written.substr(0, exponent));
    // Also drops a decimal comma, which snprintf writes in some locales.
    std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
    // The exponent counts from behind the first digit, `point` from before it, hence the + 1.
    return Format({digits, std::atoi(text + exponent + 1) + 1}, value < 0, pattern);
}

}  // namespace

// Fifteen digits hide the rounding of binary fractions: 0.1 + 0.2 is written as 0.3.
std::string FormatNumber(double value, std::string_view pattern) { return FormatReal(value, 15, pattern); }
std::string FormatNumber(float value, std::string_view pattern) { return FormatReal(value, 7, pattern); }

std::string FormatNumber(int64_t value, std::string_view pattern) {
    // Negating as unsigned also works for the lowest int64_t, whose positive value does not fit
    // the type.
    const std::string digits = std::to_string(value < 0 ? 0 - uint64_t(value) : uint64_t(value));
    return Format({digits, int(digits.size())}, value < 0, pattern);
}

}  // namespace engine
