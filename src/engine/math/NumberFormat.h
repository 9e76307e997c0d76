#pragma once

#include <string>
#include <string_view>

namespace engine {

// A number as text by a pattern, the same in every country: point for decimals, comma between thousands.
//
//     0   a digit that is always shown      #   a digit that is shown when it counts
//     ,   between digits: thousands         %   shown as per cent
//
// Everything else stands for itself: "0.00", "#,##0", "0.#K", "00". Halves round away from zero.
std::string FormatNumber(double value, std::string_view pattern);

}  // namespace engine
