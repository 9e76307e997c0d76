/*
 * Converts between bytes and Base64 text with one shared alphabet, from which reading builds its
 * reverse table on first use. Writing cuts three bytes into four letters; reading collects six
 * bits per letter and gives out a byte at every eight.
 */
#include "engine/data/Base64.h"

#include <array>

namespace engine {

static constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string ToBase64(std::span<const uint8_t> bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        const size_t count = std::min<size_t>(3, bytes.size() - i);
        uint32_t bits = 0;
        for (size_t k = 0; k < 3; ++k) bits = bits << 8 | (k < count ? bytes[i + k] : 0);
        // A group of n bytes fills n + 1 letters: the single byte 77 gives 0x4D0000, so letters 19
        // and 16, "TQ", then "==".
        for (size_t k = 0; k < 4; ++k) text += k <= count ? alphabet[bits >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

std::optional<std::vector<uint8_t>> FromBase64(std::string_view text) {
    static const auto values = [] {
        std::array<int8_t, 256> values;
        values.fill(-1);
        for (size_t i = 0; i < alphabet.size(); ++i) values[uint8_t(alphabet[i])] = int8_t(i);
        return values;
    }();
    if (text.size() % 4 != 0) return {};
    for (int i = 0; i < 2 && text.ends_with('='); ++i) text.remove_suffix(1);

    std::vector<uint8_t> bytes;
    bytes.reserve(text.size() * 3 / 4);
    uint32_t bits = 0;
    int count = 0;
    for (char letter : text) {
        const int value = values[uint8_t(letter)];
        if (value < 0) return {};
        bits = bits << 6 | uint32_t(value);
        // The bits left over go 6, 4, 2, 0; those already used are cut off by uint8_t.
        if ((count += 6) >= 8) bytes.push_back(uint8_t(bits >> (count -= 8)));
    }
    return bytes;
}

}  // namespace engine
