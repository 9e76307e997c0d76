#include "engine/render/Palette.h"

#include <algorithm>
#include <charconv>
#include <utility>

namespace engine {

namespace {

constexpr std::pair<std::string_view, uint32_t> named[] = {
    {"cream", 0xF6E7CB},  {"white", 0xFBFBF7},  {"grey", 0x9AA5B1},   {"dark", 0x2B2D42},  {"navy", 0x2E4057},
    {"red", 0xE4572E},    {"orange", 0xF58F29}, {"yellow", 0xFFC914}, {"teal", 0x17BEBB},  {"blue", 0x4C9BE8},
    {"purple", 0x7D5BA6}, {"pink", 0xF49CBB},   {"green", 0x76B041},  {"grass", 0x7CB342}, {"wood", 0xB07A4B},
    {"skin", 0xF2C9A0},   {"glass", 0x6EC6E6},
};

}  // namespace

Color Shade(Color color, int steps) {
    for (; steps != 0; steps -= steps > 0 ? 1 : -1) {
        // Each step also makes the colour stronger: paint that only gets more or less light looks grey.
        const float grey = 0.3f * color.r + 0.5f * color.g + 0.2f * color.b;
        auto shaded = [&](float part) {
            part = std::clamp(grey + (part - grey) * 1.18f, 0.0f, 1.0f);
            return steps > 0 ? part + (1 - part) * 0.28f : part * 0.78f;
        };
        color = {shaded(color.r), shaded(color.g), shaded(color.b), color.a};
    }
    return color;
}

std::optional<Color> PaletteColor(std::string_view name) {
    const std::string_view plain = name.substr(0, name.find_last_not_of("+-") + 1);
    int steps = 0;
    for (char sign : name.substr(plain.size())) steps += sign == '+' ? 1 : -1;
    if (plain.size() == 7 && plain[0] == '#') {
        uint32_t rgb = 0;
        const char* end = plain.data() + plain.size();
        if (std::from_chars(plain.data() + 1, end, rgb, 16).ptr != end) return {};
        return Shade(Color::Hex(rgb), steps);
    }
    const auto found = std::ranges::find(named, plain, &std::pair<std::string_view, uint32_t>::first);
    if (found == std::end(named)) return {};
    return Shade(Color::Hex(found->second), steps);
}

}  // namespace engine
