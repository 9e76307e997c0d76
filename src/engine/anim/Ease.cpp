#include "engine/anim/Ease.h"

#include <cmath>

#include "engine/math/Vector.h"

namespace engine {

namespace {

// The kinds of movement. In() has the slow start of each. "Out" is the same backwards, and "InOut" is one after the
// other.
enum class Kind { Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Back, Elastic, Bounce };

float BounceOut(float t) {
    constexpr float n = 7.5625f, d = 2.75f;
    if (t < 1 / d) return n * t * t;
    if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
    if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
    return t -= 2.625f / d, n * t * t + 0.984375f;
}

float In(Kind kind, float t, float overshoot = 1.70158f) {
    switch (kind) {
        case Kind::Sine: return 1 - std::cos(t * Pi / 2);
        case Kind::Quad: return t * t;
        case Kind::Cubic: return t * t * t;
        case Kind::Quart: return t * t * t * t;
        case Kind::Quint: return t * t * t * t * t;
        case Kind::Expo: return std::pow(2.0f, 10 * (t - 1));
        case Kind::Circ: return 1 - std::sqrt(1 - t * t);
        case Kind::Back: return t * t * ((overshoot + 1) * t - overshoot);
        case Kind::Elastic: return -std::pow(2.0f, 10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / 0.3f);
        case Kind::Bounce: return 1 - BounceOut(1 - t);
    }
    return t;
}

}  // namespace

float Eased(Ease ease, float t) {
    if (!(t > 0)) return 0;
    if (t >= 1) return 1;
    if (ease == Ease::Linear) return t;
    const int index = int(ease) - 1;
    const auto kind = Kind(index / 3);
    switch (index % 3) {
        case 0: return In(kind, t);
        case 1: return 1 - In(kind, 1 - t);
        default:
            // The overshoot of both halves stays as large as that of a whole.
            constexpr float overshoot = 1.70158f * 1.525f;
            return t < 0.5f ? In(kind, 2 * t, overshoot) / 2 : 1 - In(kind, 2 - 2 * t, overshoot) / 2;
    }
}

}  // namespace engine
