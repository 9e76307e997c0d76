#pragma once

#include <string>
#include <string_view>

namespace game {

// Returns the text without the white space at both ends.
inline std::string Trimmed(std::string_view text) {
    constexpr const char* space = " \t\r\n\v\f";
    const size_t first = text.find_first_not_of(space);
    return first == text.npos ? "" : std::string(text.substr(first, text.find_last_not_of(space) - first + 1));
}

inline bool IsBlank(std::string_view text) { return Trimmed(text).empty(); }

}  // namespace game
