#include "engine/math/Gradient.h"

#include "engine/math/MathHelpers.h"

namespace engine {

namespace {

// Returns the key before `time`. `next` becomes the key after it, and `t` tells how far the time lies between them, 0
// to 1.
template <class Key>
const Key* Around(const std::vector<Key>& keys, float time, bool steps, const Key*& next, float& t) {
    size_t after = 0;
    while (after < keys.size() && keys[after].time < time) ++after;
    next = &keys[after < keys.size() ? after : keys.size() - 1];
    const Key* before = steps || after == 0 ? next : &keys[after - 1];
    t = Math::InverseLerp(before->time, next->time, time);
    return before;
}

}  // namespace

Color Gradient::Evaluate(float time) const {
    Color color;
    float t;
    if (!colors.empty()) {
        const ColorKey* next;
        const ColorKey* before = Around(colors, time, steps, next, t);
        color = before->color + (next->color - before->color) * t;
    }
    color.a = 1;
    if (!alphas.empty()) {
        const AlphaKey* next;
        const AlphaKey* before = Around(alphas, time, steps, next, t);
        color.a = Math::LerpUnclamped(before->alpha, next->alpha, t);
    }
    return color;
}

}  // namespace engine
