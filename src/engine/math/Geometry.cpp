/*
 * Tests points, boxes and rays against a box one axis at a time; touching a face counts as a hit.
 */
#include "engine/math/Geometry.h"

#include <algorithm>
#include <cmath>

namespace engine {

bool Bounds::Contains(Vector3 point) const {
    const Vector3 away = point - center;
    return std::abs(away.x) <= extents.x && std::abs(away.y) <= extents.y && std::abs(away.z) <= extents.z;
}

bool Bounds::Intersects(const Bounds& other) const {
    const Vector3 away = other.center - center, reach = extents + other.extents;
    return std::abs(away.x) <= reach.x && std::abs(away.y) <= reach.y && std::abs(away.z) <= reach.z;
}

// Narrows the stretch of the ray that lies between both faces on each axis. It starts at 0, so an
// origin inside the box gives 0 and a box behind the ray gives -1.
float Bounds::Raycast(const Ray& ray) const {
    float enter = 0, leave = INFINITY;
    for (int axis = 0; axis < 3; ++axis) {
        const float from = ray.origin[axis], step = ray.direction[axis];
        const float low = Min()[axis], high = Max()[axis];
        // Along the faces, dividing by the step could give NaN.
        if (std::abs(step) < 1e-12f) {
            if (from < low || from > high) return -1;
            continue;
        }
        const float a = (low - from) / step, b = (high - from) / step;
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    return enter <= leave ? enter : -1;
}

}  // namespace engine
