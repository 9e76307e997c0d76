#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace engine {

// How the letters of all the world's scripts stand beside each other.

// Turns what follows round, or ends that. In another player's text it would reach over the words around it.
constexpr bool TurnsDirection(char32_t letter) {
    return (letter >= 0x202a && letter <= 0x202e) || (letter >= 0x2066 && letter <= 0x2069);
}
// As letters of Arabic and Hebrew do.
constexpr bool RunsRightToLeft(char32_t letter) {
    return (letter >= 0x590 && letter < 0x900) || (letter >= 0xfb1d && letter < 0xfe00) ||
           (letter >= 0xfe70 && letter < 0xfeff) || (letter >= 0x10800 && letter < 0x11000) ||
           (letter >= 0x1e800 && letter < 0x1f000);
}
// Only changes its neighbours and is drawn as nothing: what joins and turns them, or chooses a colour of skin.
bool HasNoShape(char32_t letter);

// Where the sign ends that begins at `at`: a letter with its accents, or pictures that are joined to one.
size_t EndOfSign(const std::vector<char32_t>& letters, size_t at);

// Where a row may end between two letters without a blank.
enum class RowBreak { Never, InNeed, Usual };  // in need: where a word is longer than a row
RowBreak BreakBetween(char32_t before, char32_t letter);

// The order in which letters are seen. A text runs from left to right, and the parts of it that are written in other
// scripts from right to left.
class LetterOrder {
public:
    LetterOrder() = default;
    // Gives Arabic letters the forms in which they join.
    explicit LetterOrder(std::vector<char32_t>& letters);

    // The letters of a row, which ends before `end`, from left to right.
    std::vector<size_t> OfRow(size_t first, size_t end) const;
    bool RunsBack(size_t letter) const { return !levels.empty() && levels[letter] % 2 == 1; }

private:
    std::vector<uint32_t> types;  // both are empty where all letters run from left to right
    std::vector<int8_t> levels;
};

}  // namespace engine
