#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Returns the letter that begins at `at` and moves `at` behind it. Returns nothing where the text isn't UTF-8; `at`
// then stands where the next letter may begin.
std::optional<char32_t> NextLetter(std::string_view utf8, size_t& at);
void AppendLetter(std::string& utf8, char32_t letter);
// Returns the text on one line and without control characters, which could forge lines of a log or steer a terminal.
// Anything that isn't UTF-8 becomes a question mark.
std::string OneLine(std::string_view utf8);
// Whether a byte belongs to the letter before it.
constexpr bool ContinuesLetter(char byte) { return (byte & 0xc0) == 0x80; }

}  // namespace engine
