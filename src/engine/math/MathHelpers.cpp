/*
 * Blends, wraps and damps single numbers and makes noise. The angle functions measure their turn
 * with DeltaAngle, which wraps through Repeat, and then work like their plain counterparts. The
 * noise mixes slopes picked by a hash of the grid point, so it needs no stored table or state.
 */
#include "engine/math/MathHelpers.h"

#include <algorithm>
#include <climits>
#include <cstdint>

namespace engine::Math {

float LerpAngle(float a, float b, float t) { return a + DeltaAngle(a, b) * Clamp01(t); }

// Also works downwards: from 10 to 0, the value 4 gives 0.6.
float InverseLerp(float a, float b, float value) { return a == b ? 0 : Clamp01((value - a) / (b - a)); }

float SmoothStep(float a, float b, float t) {
    t = Clamp01(t);
    return a + (b - a) * t * t * (3 - 2 * t);
}

float Repeat(float value, float length) {
    // Written this way round, the test also catches a NaN length.
    if (!(length > 0)) return 0;
    // Floor rounds down, so -30 with a length of 360 becomes -30 + 360 = 330.
    const float rest = value - std::floor(value / length) * length;
    return rest >= length || rest < 0 ? 0 : rest;  // rounding errors close to a multiple of the length
}

float PingPong(float value, float length) { return length - std::abs(Repeat(value, length * 2) - length); }

float DeltaAngle(float from, float to) {
    // From 350 to 10, the difference of -340 wraps to 20. Exactly half a turn gives 180, not -180.
    const float turn = Repeat(to - from, 360);
    return turn > 180 ? turn - 360 : turn;
}

float MoveTowards(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

float MoveTowardsAngle(float from, float to, float step) {
    const float turn = DeltaAngle(from, to);
    // The last step returns `to` itself, so the number can jump by a whole turn: from 359 towards
    // 1 by 5 gives 1, not 361.
    return std::abs(turn) <= step ? to : from + std::copysign(step, turn);
}

float SmoothDamp(float from, float to, float& velocity, float time, float step, float topSpeed) {
    Vector3 way{velocity, 0, 0};
    const Vector3 result = Vector3::SmoothDamp({from, 0, 0}, {to, 0, 0}, way, time, step, topSpeed);
    velocity = way.x;
    return result.x;
}

float SmoothDampAngle(float from, float to, float& velocity, float time, float step, float topSpeed) {
    // Moves the target to within half a turn of `from`; the result may therefore leave 0 to 360.
    return SmoothDamp(from, from + DeltaAngle(from, to), velocity, time, step, topSpeed);
}

namespace {

uint32_t Scramble(int32_t x, int32_t y) {
    uint32_t hash = uint32_t(x) * 0x9E3779B1u ^ uint32_t(y) * 0x85EBCA77u;
    hash = (hash ^ (hash >> 15)) * 0x2C1B3C6Du;
    hash = (hash ^ (hash >> 12)) * 0x297A2D39u;
    return hash ^ (hash >> 15);
}

// Height of the slope that belongs to the grid point (x, y), at the distance (dx, dy) from it.
float Slope(int32_t x, int32_t y, float dx, float dy) {
    constexpr float d = 0.70710678f;
    constexpr float ways[8][2] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {d, d}, {-d, d}, {d, -d}, {-d, -d}};
    const auto& way = ways[Scramble(x, y) & 7];
    return way[0] * dx + way[1] * dy;
}

}  // namespace

float PerlinNoise(float x, float y) {
    if (!std::isfinite(x + y)) return 0.5f;
    const float cellX = std::floor(x), cellY = std::floor(y);
    // The pattern repeats far out, where a float has no fractions left.
    const auto ix = int32_t(int64_t(std::fmod(cellX, 1e9f))), iy = int32_t(int64_t(std::fmod(cellY, 1e9f)));
    const float dx = x - cellX, dy = y - cellY;
    // This curve is flat at 0 and 1, so neighbouring cells join without a crease.
    const auto fade = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    const float u = fade(dx), v = fade(dy);
    const float low = LerpUnclamped(Slope(ix, iy, dx, dy), Slope(ix + 1, iy, dx - 1, dy), u);
    const float high = LerpUnclamped(Slope(ix, iy + 1, dx, dy - 1), Slope(ix + 1, iy + 1, dx - 1, dy - 1), u);
    // In the middle of a cell a slope reaches at most 0.7071, and 0.7071 × 0.7071 is 0.5, which
    // fills the range around 0.5.
    return Clamp01(0.5f + 0.7071f * LerpUnclamped(low, high, v));
}

int RoundToInt(double value) {
    if (std::isnan(value)) return 0;
    // Clamps before the cast, because casting a double outside the range of int is undefined.
    return int(std::clamp(std::nearbyint(value), double(INT_MIN), double(INT_MAX)));
}

double Round(double value, int decimals) {
    const double scale = std::pow(10.0, decimals);
    const double scaled = value * scale;
    // When scaling overflows, the value is returned as it is.
    return std::isfinite(scaled) ? std::nearbyint(scaled) / scale : value;
}

}  // namespace engine::Math
