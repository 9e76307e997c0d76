#include "engine/ui/LetterOrder.h"

#include <fribidi.h>

#include <algorithm>
#include <new>
#include <numeric>
#include <string_view>

namespace engine {

namespace {

constexpr char32_t joiner = 0x200d;

bool IsAccent(char32_t letter) { return letter >= 0x300 && fribidi_get_bidi_type(letter) == FRIBIDI_TYPE_NSM; }
bool IsHalfOfFlag(char32_t letter) { return letter >= 0x1f1e6 && letter <= 0x1f1ff; }

// Returns whether a letter belongs to a script without blanks between words, such as Chinese, Japanese and Thai, or is
// a picture.
bool NeedsNoBlanks(char32_t letter) {
    return (letter >= 0xe00 && letter < 0xf00) || (letter >= 0x1000 && letter < 0x10a0) ||
           (letter >= 0x1780 && letter < 0x1800) || (letter >= 0x2e80 && letter < 0x3130) ||
           (letter >= 0x3190 && letter < 0xa000) || (letter >= 0xf900 && letter < 0xfb00) ||
           (letter >= 0xff00 && letter < 0xff9e) || (letter >= 0x1f000 && letter < 0x40000);
}
bool IsOfWord(char32_t letter) {
    return NeedsNoBlanks(letter) || (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
           (letter >= 'a' && letter <= 'z');
}

}  // namespace

bool HasNoShape(char32_t letter) {
    if (letter < 0x34f) return false;
    return letter == 0x34f || letter == 0x61c || (letter >= 0x200b && letter <= 0x200f) ||
           (letter >= 0x202a && letter <= 0x202e) || (letter >= 0x2060 && letter <= 0x206f) ||
           (letter >= 0xfe00 && letter <= 0xfe0f) || letter == 0xfeff || (letter >= 0x1f3fb && letter <= 0x1f3ff) ||
           (letter >= 0xe0000 && letter <= 0xe0fff);
}

size_t EndOfSign(const std::vector<char32_t>& letters, size_t at) {
    size_t end = std::min(at + 1, letters.size());
    if (end < letters.size() && IsHalfOfFlag(letters[at]) && IsHalfOfFlag(letters[end])) ++end;
    while (end < letters.size() &&
           (IsAccent(letters[end]) || HasNoShape(letters[end]) || (end > at && letters[end - 1] == joiner)))
        ++end;
    return end;
}

RowBreak BreakBetween(char32_t before, char32_t letter) {
    if (before < 0x300 && letter < 0x300) return RowBreak::InNeed;
    static constexpr std::u32string_view neverFirst = U"\u0e30\u0e32\u0e33\u0e45\u0e46\u3001\u3002\uff0c\uff01\uff1f";
    const bool leadsVowel = before >= 0xe40 && before <= 0xe44;  // Thai vowels written before their consonant
    if (IsAccent(letter) || HasNoShape(letter) || before == joiner || leadsVowel ||
        neverFirst.find(letter) != neverFirst.npos)
        return RowBreak::Never;
    const bool usual = (NeedsNoBlanks(before) && IsOfWord(letter)) || (IsOfWord(before) && NeedsNoBlanks(letter));
    return usual ? RowBreak::Usual : RowBreak::InNeed;
}

LetterOrder::LetterOrder(std::vector<char32_t>& letters) {
    if (std::ranges::none_of(letters, RunsRightToLeft)) return;
    std::vector<FriBidiChar> all(letters.begin(), letters.end());
    types.resize(all.size());
    levels.resize(all.size());
    std::vector<FriBidiBracketType> brackets(all.size());
    std::vector<FriBidiArabicProp> joins(all.size());
    for (size_t first = 0, end; first < all.size(); first = end + 1) {
        end = size_t(std::find(letters.begin() + ptrdiff_t(first), letters.end(), U'\n') - letters.begin());
        const auto count = FriBidiStrIndex(end - first);
        if (count == 0) continue;
        FriBidiParType direction = FRIBIDI_PAR_LTR;
        fribidi_get_bidi_types(&all[first], count, &types[first]);
        fribidi_get_bracket_types(&all[first], count, &types[first], &brackets[first]);
        if (!fribidi_get_par_embedding_levels_ex(&types[first], &brackets[first], count, &direction, &levels[first]))
            throw std::bad_alloc();
        fribidi_get_joining_types(&all[first], count, &joins[first]);
        fribidi_join_arabic(&types[first], count, &levels[first], &joins[first]);
        fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, &levels[first], count, &joins[first], &all[first]);
    }
    std::ranges::copy(all, letters.begin());
}

std::vector<size_t> LetterOrder::OfRow(size_t first, size_t end) const {
    std::vector<size_t> row(end - first);
    std::iota(row.begin(), row.end(), first);
    if (levels.empty() || row.empty()) return row;
    std::vector<FriBidiLevel> ofRow(levels.begin() + ptrdiff_t(first), levels.begin() + ptrdiff_t(end));
    std::vector<FriBidiStrIndex> places(row.begin(), row.end());
    // Accents then come before their letter: the fonts draw them from its left edge.
    constexpr FriBidiFlags flags = 0;
    if (!fribidi_reorder_line(flags, &types[first], FriBidiStrIndex(row.size()), 0, FRIBIDI_PAR_LTR, ofRow.data(),
                              nullptr, places.data()))
        throw std::bad_alloc();
    return {places.begin(), places.end()};
}

}  // namespace engine
