#include "engine/base/Utf8.h"

#include <cstdint>

namespace engine {

std::optional<char32_t> NextLetter(std::string_view utf8, size_t& at) {
    const auto first = uint8_t(utf8[at++]);
    if (first < 0x80) return first;
    if (first < 0xc2 || first >= 0xf8) return {};
    const int more = first >= 0xf0 ? 3 : first >= 0xe0 ? 2 : 1;
    char32_t letter = first & (0x3f >> more);
    for (int i = 0; i < more; ++i) {
        if (at == utf8.size() || !ContinuesLetter(utf8[at])) return {};
        letter = letter << 6 | (uint8_t(utf8[at++]) & 0x3f);
    }
    return letter;
}

void AppendLetter(std::string& utf8, char32_t letter) {
    if (letter < 0x80) {
        utf8 += char(letter);
        return;
    }
    const int more = letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
    utf8 += char((0xf00 >> (more + 1)) | letter >> (6 * more));
    for (int i = more; i-- > 0;) utf8 += char(0x80 | (letter >> (6 * i) & 0x3f));
}

std::string OneLine(std::string_view utf8) {
    std::string line;
    line.reserve(utf8.size());
    for (size_t at = 0; at < utf8.size();) {
        const auto letter = NextLetter(utf8, at);
        if (!letter)
            line += '?';
        else if (*letter == '\n' || *letter == '\t' || *letter == 0x2028 || *letter == 0x2029)
            line += ' ';
        else if (*letter >= ' ' && (*letter < 0x7f || *letter > 0x9f))
            AppendLetter(line, *letter);
        else if (*letter != '\r')
            line += '?';
    }
    return line;
}

}  // namespace engine
