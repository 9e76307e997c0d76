#include "engine/math/Color.h"

#include <algorithm>
#include <cmath>

namespace engine {

Color Color::ToLinear() const {
    auto linear = [](float s) { return s <= 0.04045f ? s / 12.92f : std::pow((s + 0.055f) / 1.055f, 2.4f); };
    return {linear(r), linear(g), linear(b), a};
}

Color Color::Lerp(Color from, Color to, float t) { return from + (to - from) * std::clamp(t, 0.0f, 1.0f); }

Color Color::FromHsv(float hue, float saturation, float value) {
    auto part = [&](float shift) {
        const float k = std::fmod(shift + hue * 6, 6.0f);
        return value - value * saturation * std::max(0.0f, std::min({k, 4 - k, 1.0f}));
    };
    return {part(5), part(3), part(1)};
}

void Color::ToHsv(Color c, float& hue, float& saturation, float& value) {
    const float low = std::min({c.r, c.g, c.b});
    value = std::max({c.r, c.g, c.b});
    const float range = value - low;
    saturation = value > 0 ? range / value : 0;
    if (range <= 0)
        hue = 0;
    else if (value == c.r)
        hue = (c.g - c.b) / range / 6;
    else if (value == c.g)
        hue = (2 + (c.b - c.r) / range) / 6;
    else
        hue = (4 + (c.r - c.g) / range) / 6;
    if (hue < 0) hue += 1;
}

}  // namespace engine
