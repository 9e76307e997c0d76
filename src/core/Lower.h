#pragma once

#include <cctype>
#include <cstdint>
#include <string>
#include <string_view>

namespace game {

// Returns the text in lower case, for names that are compared regardless of case.
inline std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower) letter = char(std::tolower(uint8_t(letter)));
    return lower;
}

// Returns the text in capitals, for signs and headings.
inline std::string Upper(std::string_view text) {
    std::string upper(text);
    for (char& letter : upper) letter = char(std::toupper(uint8_t(letter)));
    return upper;
}

}  // namespace game
