#pragma once

#include "engine/math/Geometry.h"
#include "engine/math/Matrix.h"

namespace engine {

// What a viewer sees: the space between six planes.
class Frustum {
public:
    explicit Frustum(const Matrix4& worldToPicture);
    bool Sees(const Bounds& bounds) const;
    // The same for what the box covers when it moves on in this direction without end, as its shadow does.
    bool SeesOnTheWay(const Bounds& bounds, Vector3 way) const;

private:
    struct Plane {
        Vector3 normal;  // inwards
        float distance;
    };
    static bool IsOutside(const Plane& plane, const Bounds& bounds);

    Plane planes[6];
};

// The box round a box that was moved, turned and scaled.
Bounds Transformed(const Bounds& bounds, const Matrix4& matrix);

}  // namespace engine
