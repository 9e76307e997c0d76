/*
 * Lays a smooth line through points and translates between places on it and the distance along it.
 * The constructor makes one cubic section for each pair of neighbours, then fills `lengths` with
 * the running length at every step of every section. Step k therefore belongs to section k /
 * steps, a rule on which both At and DistanceNear rely. At goes from a distance to a pose,
 * DistanceNear from a point to a distance.
 */
#include "engine/math/Spline.h"

#include <algorithm>
#include <cmath>

#include "engine/math/MathHelpers.h"

namespace engine {

Spline::Spline(std::vector<Vector3> points, bool closed) : closed(closed) {
    // Leaves no sections, so At returns a default pose.
    if (points.size() < (closed ? 3 : 2)) return;
    // The shape of a section also depends on the points before and behind it. Beyond its ends, an open line is
    // continued straight.
    const size_t count = points.size();
    // A closed line A B C becomes C A B C A B, and its runs of four give the sections AB, BC and
    // CA.
    points.insert(points.begin(), closed ? points.back() : points[0] * 2 - points[1]);
    if (closed)
        points.insert(points.end(), {points[1], points[2]});
    else
        points.push_back(points[count] * 2 - points[count - 1]);
    for (size_t i = 0; i + 3 < points.size(); ++i) {
        const Vector3 before = points[i], start = points[i + 1], end = points[i + 2], after = points[i + 3];
        // The roots of the distances serve as time between the points: then the line neither loops nor overshoots where
        // they lie unevenly.
        const auto pace = [](Vector3 a, Vector3 b) { return std::sqrt(std::max(Vector3::Distance(a, b), 1e-4f)); };
        const float in = pace(before, start), own = pace(start, end), out = pace(end, after);
        const auto slope = [own](Vector3 a, Vector3 b, Vector3 c, float first, float second) {
            // With equal paces this is (c - a) / 2. The factor `own` converts the slope to a t
            // that runs from 0 to 1 in this section.
            return ((b - a) / first - (c - a) / (first + second) + (c - b) / second) * own;
        };
        const Vector3 from = slope(before, start, end, in, own), to = slope(start, end, after, own, out);
        // Terms for the powers 0 to 3 of t: at t = 1 they add up to `end`, and the slope there is
        // `to`.
        sections.push_back({start, from, (end - start) * 3 - from * 2 - to, (start - end) * 2 + from + to});
    }
    lengths = {0};
    for (const Section& section : sections)
        for (int step = 0; step < steps; ++step)
            lengths.push_back(lengths.back() + Vector3::Distance(section.Place(float(step) / steps),
                                                                 section.Place(float(step + 1) / steps)));
}

Pose Spline::At(float distance) const {
    if (sections.empty()) return {};
    const float along = closed ? Math::Repeat(distance, Length()) : std::clamp(distance, 0.0f, Length());
    // Finds the last entry not beyond `along`. With lengths 0, 2, 5, the distance 2 gives step 1;
    // so does 5, where the limit keeps the search inside the table.
    const size_t step =
        std::min(size_t(std::ranges::upper_bound(lengths, along) - lengths.begin()), lengths.size() - 1) - 1;
    const Section& section = sections[step / steps];
    // Assumes that the speed changes evenly within a step.
    const float before = float(step % steps) / steps, first = section.Direction(before).Length(),
                last = section.Direction(before + 1.0f / steps).Length();
    const float part = (along - lengths[step]) / std::max(lengths[step + 1] - lengths[step], 1e-6f);
    const float way = part * (first + last);
    // Solves the quadratic for the part of the step covered at a changing speed. This form does
    // not divide by last - first, which is 0 at an even speed: with both 2 and part 0.5, `way` is
    // 2 and 2 / (2 + 2) gives half the step.
    const float t = before + way / (first + std::sqrt(first * first + (last - first) * way)) / steps;
    return {section.Place(t), Quaternion::LookRotation(section.Direction(t))};
}

float Spline::DistanceNear(Vector3 point) const {
    float nearest = INFINITY, found = 0;
    // Treats each step as a straight piece and ignores height throughout.
    for (size_t step = 0; step + 1 < lengths.size(); ++step) {
        const Section& section = sections[step / steps];
        const Vector3 from = section.Place(float(step % steps) / steps),
                      way = (section.Place(float(step % steps + 1) / steps) - from).WithY(0);
        // A piece that runs straight up has no flat length; the lower limit avoids 0 / 0.
        const float part = Math::Clamp01(Vector3::Dot(point - from, way) / std::max(way.SqrLength(), 1e-8f));
        const float away = (from + way * part - point).WithY(0).SqrLength();
        // On a tie the earlier place stays.
        if (away >= nearest) continue;
        nearest = away;
        found = Math::Lerp(lengths[step], lengths[step + 1], part);
    }
    return found;
}

}  // namespace engine
