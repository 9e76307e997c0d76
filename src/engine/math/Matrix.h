#pragma once

#include "engine/math/Quaternion.h"

namespace engine {

// A 4 by 4 matrix, column by column as OpenGL reads it.
struct Matrix4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix4 Compose(Vector3 position, Quaternion rotation, Vector3 scale);
    // The left-handed projection of a camera: z forward, depth -1 to 1.
    static Matrix4 Perspective(float verticalDegrees, float aspect, float near, float far);
    static Matrix4 Orthographic(float left, float right, float bottom, float top, float near, float far);
    // Takes points of the world into the space of a viewer at this pose.
    static Matrix4 View(Vector3 position, Quaternion rotation);

    Matrix4 operator*(const Matrix4& o) const;
    Vector4 operator*(const Vector4& v) const;
    Vector3 Point(Vector3 p) const;   // for matrices that keep w at 1
    Vector3 Vector(Vector3 v) const;  // without the translation
    Vector3 Translation() const { return {m[12], m[13], m[14]}; }
    // The lengths of the axes.
    Vector3 Scale() const;
    Matrix4 Inverse() const;  // identity when there is none
};

}  // namespace engine
