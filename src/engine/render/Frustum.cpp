/*
 * Tells whether a box may be seen, by testing it against six planes taken from a matrix. A box
 * counts as hidden only if a single plane has all of it outside, so one near a corner may pass
 * although it is out of view.
 */
#include "engine/render/Frustum.h"

#include <cmath>

namespace engine {

Frustum::Frustum(const Matrix4& matrix) {
    const float* m = matrix.m;
    for (int i = 0; i < 6; ++i) {
        // A point is inside while -w <= x, y, z <= w: each plane is the last row plus or minus another.
        const int row = i / 2;
        const float sign = i % 2 ? -1.0f : 1.0f;
        planes[i] = {{m[3] + sign * m[row], m[7] + sign * m[4 + row], m[11] + sign * m[8 + row]},
                     m[15] + sign * m[12 + row]};
    }
}

bool Frustum::IsOutside(const Plane& plane, const Bounds& bounds) {
    const Vector3 n = plane.normal, e = bounds.extents;
    // How far the box extends along the normal. The normal need not have unit length, as both
    // sides of the comparison scale alike.
    const float reach = std::abs(n.x) * e.x + std::abs(n.y) * e.y + std::abs(n.z) * e.z;
    return Vector3::Dot(n, bounds.center) + plane.distance < -reach;
}

bool Frustum::Sees(const Bounds& bounds) const {
    for (const Plane& plane : planes)
        if (IsOutside(plane, bounds)) return false;
    return true;
}

bool Frustum::SeesOnTheWay(const Bounds& bounds, Vector3 way) const {
    const Bounds end{bounds.center + way, bounds.extents};
    // If both ends are beyond the same plane, so is the whole way between them.
    for (const Plane& plane : planes)
        if (IsOutside(plane, bounds) && IsOutside(plane, end)) return false;
    return true;
}

Bounds Transformed(const Bounds& bounds, const Matrix4& matrix) {
    const float* m = matrix.m;
    const Vector3 e = bounds.extents;
    auto reach = [&](int row) {
        return std::abs(m[row]) * e.x + std::abs(m[4 + row]) * e.y + std::abs(m[8 + row]) * e.z;
    };
    return {matrix.Point(bounds.center), {reach(0), reach(1), reach(2)}};
}

}  // namespace engine
