#pragma once

#include "engine/math/Geometry.h"
#include "engine/math/Matrix.h"

namespace engine {

// The space that a camera sees, between six planes. Tells whether a box is in it.
class Frustum {
public:
    explicit Frustum(const Matrix4& worldToPicture);
    bool Sees(const Bounds& bounds) const;
    // Returns whether the box reaches into the space now or while it moves by `way`, as a shadow does.
    bool SeesOnTheWay(const Bounds& bounds, Vector3 way) const;

private:
    struct Plane {
        Vector3 normal;  // inwards
        float distance;
    };
    static bool IsOutside(const Plane& plane, const Bounds& bounds);

    Plane planes[6];
};

// Returns the box round a box that was moved, turned and scaled by the matrix.
Bounds Transformed(const Bounds& bounds, const Matrix4& matrix);

}  // namespace engine
