#pragma once

#include <algorithm>
#include <cstdint>

#include "engine/math/Color.h"

namespace engine {

// An sRGB colour without glow in four bytes, as meshes and the graphics processor keep it: red is the lowest byte.
struct ByteColor {
    uint32_t bits = 0xFFFFFFFF;

    constexpr ByteColor() = default;
    constexpr explicit ByteColor(uint32_t bits) : bits(bits) {}
    constexpr ByteColor(Color c) : bits(Byte(c.r) | Byte(c.g) << 8 | Byte(c.b) << 16 | Byte(c.a) << 24) {}
    constexpr operator Color() const { return {Part(0), Part(8), Part(16), Part(24)}; }

    constexpr bool operator==(const ByteColor&) const = default;
    constexpr bool operator==(Color other) const { return bits == ByteColor(other).bits; }

private:
    static constexpr uint32_t Byte(float part) { return uint32_t(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); }
    constexpr float Part(int shift) const { return float(bits >> shift & 255) / 255; }
};

}  // namespace engine
