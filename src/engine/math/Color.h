#pragma once

#include <cstdint>

#include "engine/Forward.h"

namespace engine {

// An sRGB colour with alpha, each part 0 to 1 (above 1 for glow).
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    // 0xRRGGBB, as colours are written in the asset tables.
    static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
        return {((rgb >> 16) & 255) / 255.0f, ((rgb >> 8) & 255) / 255.0f, (rgb & 255) / 255.0f, alpha};
    }

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    Color ToLinear() const;

    static Color Lerp(Color a, Color b, float t);                    // t clamped to 0..1
    static Color FromHsv(float hue, float saturation, float value);  // each 0 to 1
    static void ToHsv(Color color, float& hue, float& saturation, float& value);

    static const Color White, Black, Clear, Red, Green, Blue, Yellow, Cyan, Magenta, Grey;
};

constexpr Color operator*(Color c, float s) { return {c.r * s, c.g * s, c.b * s, c.a * s}; }
constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
constexpr Color operator+(Color a, Color b) { return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a}; }
constexpr Color operator-(Color a, Color b) { return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a}; }
// Equal when the squared difference is below 1e-10.
constexpr bool operator==(Color a, Color b) {
    Color d = a - b;
    return d.r * d.r + d.g * d.g + d.b * d.b + d.a * d.a < 1e-10f;
}

inline constexpr Color Color::White{1, 1, 1}, Color::Black{0, 0, 0}, Color::Clear{0, 0, 0, 0}, Color::Red{1, 0, 0},
    Color::Green{0, 1, 0}, Color::Blue{0, 0, 1}, Color::Yellow{1, 0.92f, 0.016f}, Color::Cyan{0, 1, 1},
    Color::Magenta{1, 0, 1}, Color::Grey{0.5f, 0.5f, 0.5f};

}  // namespace engine
