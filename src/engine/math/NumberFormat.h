#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// A number as text by a pattern, the same in every country: point for decimals, comma between thousands.
//
//     0   a digit that is always shown      #   a digit, but no leading or final 0
//     ,   between digits: thousands         %   shown as per cent
//
// Everything before and after the digits stands for itself: "0.00", "#,##0", "0.#K", "00". Halves round away from zero,
// by the digits that the number has when it is written out.
std::string FormatNumber(double value, std::string_view pattern);
std::string FormatNumber(float value, std::string_view pattern);
std::string FormatNumber(int64_t value, std::string_view pattern);
template <std::integral T> std::string FormatNumber(T value, std::string_view pattern) {
    return FormatNumber(int64_t(value), pattern);
}

}  // namespace engine
