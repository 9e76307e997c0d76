#include "engine/base/Md5.h"

#include <bit>
#include <cmath>
#include <string>

namespace engine {

std::array<uint8_t, 16> Md5(std::string_view bytes) {
    static const std::array<uint32_t, 64> sines = [] {
        std::array<uint32_t, 64> made{};
        for (size_t i = 0; i < made.size(); ++i)
            made[i] = uint32_t(std::floor(std::fabs(std::sin(double(i + 1))) * 4294967296.0));
        return made;
    }();
    constexpr int turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

    std::string text(bytes);
    text += char(0x80);
    while (text.size() % 64 != 56) text += '\0';
    for (int i = 0; i < 8; ++i) text += char(uint64_t(bytes.size()) * 8 >> (8 * i));

    std::array<uint32_t, 4> state{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    for (size_t block = 0; block < text.size(); block += 64) {
        std::array<uint32_t, 16> words{};
        for (size_t i = 0; i < 64; ++i) words[i / 4] |= uint32_t(uint8_t(text[block + i])) << (8 * (i % 4));
        auto [a, b, c, d] = state;
        for (uint32_t i = 0; i < 64; ++i) {
            const uint32_t mixed[] = {(b & c) | (~b & d), (d & b) | (~d & c), b ^ c ^ d, c ^ (b | ~d)};
            const uint32_t word[] = {i, 5 * i + 1, 3 * i + 5, 7 * i};
            const uint32_t sum = a + mixed[i / 16] + sines[i] + words[word[i / 16] % 16];
            a = d;
            d = c;
            c = b;
            b += std::rotl(sum, turns[i / 16][i % 4]);
        }
        state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
    }
    std::array<uint8_t, 16> digest{};
    for (size_t i = 0; i < digest.size(); ++i) digest[i] = uint8_t(state[i / 4] >> (8 * (i % 4)));
    return digest;
}

}  // namespace engine
