#pragma once

#include <vector>

#include "engine/math/Quaternion.h"

namespace engine {

// A smooth line through points. Places on it are given as metres from its beginning, so that a vehicle at a steady
// speed only has to count them up or down. A closed line ends where it begins.
class Spline {
public:
    Spline() = default;
    // Takes at least two points, three for a closed line. No two neighbours may be the same. The line begins at the
    // first.
    explicit Spline(std::vector<Vector3> points, bool closed);

    bool IsClosed() const { return closed; }
    // Metres from the beginning to the end, or once round; 0 without points.
    float Length() const { return lengths.empty() ? 0 : lengths.back(); }
    // The place so many metres from the beginning, looking towards growing distances with the head up. Any distance is
    // allowed: a closed line goes round, an open one stops at its ends.
    Pose At(float distance) const;
    // The distance at which the line comes nearest to a point, as seen from above.
    float DistanceNear(Vector3 point) const;

private:
    // The line from one point to the next: a cubic polynomial of t, which goes from 0 to 1.
    struct Section {
        Vector3 start, slope, bend, twist;

        Vector3 Place(float t) const { return start + (slope + (bend + twist * t) * t) * t; }
        Vector3 Direction(float t) const { return slope + (bend * 2 + twist * (3 * t)) * t; }
    };
    static constexpr int steps = 32;  // parts in which the length of a section is measured

    bool closed = false;
    std::vector<Section> sections;
    std::vector<float> lengths;  // metres from the beginning of the line to each step; the first is 0
};

}  // namespace engine
