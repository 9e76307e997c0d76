#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace engine {

// Rules about the letters of all the world's scripts: their order, and where a row may end.

// Returns whether an invisible character changes the direction of the text behind it, or ends that. In another player's
// text it would also turn the words around it.
constexpr bool TurnsDirection(char32_t letter) {
    return (letter >= 0x202a && letter <= 0x202e) || (letter >= 0x2066 && letter <= 0x2069);
}
// Returns whether a letter is written from right to left, as those of Arabic and Hebrew are.
constexpr bool RunsRightToLeft(char32_t letter) {
    return (letter >= 0x590 && letter < 0x900) || (letter >= 0xfb1d && letter < 0xfe00) ||
           (letter >= 0xfe70 && letter < 0xfeff) || (letter >= 0x10800 && letter < 0x11000) ||
           (letter >= 0x1e800 && letter < 0x1f000);
}
// Returns whether a character is never drawn but only affects its neighbours: it joins or turns them, or chooses a
// colour of skin.
bool HasNoShape(char32_t letter);

// Returns where the sign ends that begins at `at`. A sign is a letter with its accents, or several pictures joined to
// one.
size_t EndOfSign(const std::vector<char32_t>& letters, size_t at);

// Whether a row may end between two letters without a blank between them.
enum class RowBreak { Never, InNeed, Usual };  // InNeed: only in a word that is longer than a row
RowBreak BreakBetween(char32_t before, char32_t letter);

// The order in which letters are shown. A text runs from left to right; parts of it in Arabic, Hebrew and similar
// scripts run from right to left.
class LetterOrder {
public:
    LetterOrder() = default;
    // Also replaces Arabic letters by the forms in which they join their neighbours.
    explicit LetterOrder(std::vector<char32_t>& letters);

    // Returns the letters from `first` to before `end`, which are one row, in the order from left to right.
    std::vector<size_t> OfRow(size_t first, size_t end) const;
    bool RunsBack(size_t letter) const { return !levels.empty() && levels[letter] % 2 == 1; }

private:
    std::vector<uint32_t> types;  // both are empty if all letters run from left to right
    std::vector<int8_t> levels;
};

}  // namespace engine
