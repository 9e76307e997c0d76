#pragma once

#include <initializer_list>
#include <vector>

namespace engine {

// A point of a curve. The tangents are the slopes on either side; an infinite one makes a step.
struct CurveKey {
    float time = 0, value = 0;
    float inTangent = 0, outTangent = 0;
};

// A value over time, drawn smoothly through its keys.
class Curve {
public:
    // The value before the first key and after the last one.
    enum class Ends { Hold, Repeat, PingPong };

    Ends ends = Ends::Hold;

    Curve() = default;
    Curve(std::initializer_list<CurveKey> keys);
    Curve(std::vector<CurveKey> keys);  // in any order
    static Curve Constant(float value);
    static Curve Linear(float startTime, float startValue, float endTime, float endValue);
    static Curve EaseInOut(float startTime, float startValue, float endTime, float endValue);
    // A curve through points (time, value), with tangents that follow their neighbours.
    static Curve Smooth(std::initializer_list<CurveKey> points);

    // 0 for a curve without keys.
    float Evaluate(float time) const;
    float operator()(float time) const { return Evaluate(time); }

    const std::vector<CurveKey>& Keys() const { return keys; }
    void AddKey(CurveKey key);
    float StartTime() const { return keys.empty() ? 0 : keys.front().time; }
    float EndTime() const { return keys.empty() ? 0 : keys.back().time; }

private:
    std::vector<CurveKey> keys;  // by time
};

}  // namespace engine
