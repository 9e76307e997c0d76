#include "engine/math/Curve.h"

#include <algorithm>
#include <cmath>

#include "engine/math/MathHelpers.h"

namespace engine {

namespace {

float Slope(const CurveKey& from, const CurveKey& to) {
    return to.time > from.time ? (to.value - from.value) / (to.time - from.time) : 0;
}

}  // namespace

Curve::Curve(std::initializer_list<CurveKey> keys) : Curve(std::vector<CurveKey>(keys)) {}

Curve::Curve(std::vector<CurveKey> unsorted) : keys(std::move(unsorted)) {
    std::stable_sort(keys.begin(), keys.end(), [](auto& a, auto& b) { return a.time < b.time; });
}

Curve Curve::Constant(float value) { return Curve{{0, value}}; }

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
    const float slope = Slope({startTime, startValue}, {endTime, endValue});
    return Curve{{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}};
}

Curve Curve::EaseInOut(float startTime, float startValue, float endTime, float endValue) {
    return Curve{{startTime, startValue}, {endTime, endValue}};
}

Curve Curve::Smooth(std::initializer_list<CurveKey> points) {
    Curve curve(points);
    auto& keys = curve.keys;
    for (size_t i = 0; i < keys.size(); ++i) {
        const CurveKey& before = keys[i > 0 ? i - 1 : i];
        const CurveKey& after = keys[i + 1 < keys.size() ? i + 1 : i];
        keys[i].inTangent = keys[i].outTangent = Slope(before, after);
    }
    return curve;
}

void Curve::AddKey(CurveKey key) {
    keys.insert(std::upper_bound(keys.begin(), keys.end(), key, [](auto& a, auto& b) { return a.time < b.time; }), key);
}

float Curve::Evaluate(float time) const {
    if (keys.empty()) return 0;
    const float start = StartTime(), length = EndTime() - start;
    if (length > 0 && ends == Ends::Repeat && (time < start || time > EndTime()))
        time = start + Math::Repeat(time - start, length);
    if (length > 0 && ends == Ends::PingPong) time = start + Math::PingPong(time - start, length);
    if (!(time > start)) return keys.front().value;
    if (time >= EndTime()) return keys.back().value;

    const auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, auto& key) { return t < key.time; });
    const CurveKey &a = next[-1], &b = next[0];
    if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;
    const float span = b.time - a.time;
    const float t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.outTangent + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * span * b.inTangent;
}

}  // namespace engine
