#pragma once

#include "engine/math/Vector.h"

namespace engine {

// A rotation. Euler angles are in degrees, 0 to 360, applied about z, then x, then y; a positive yaw turns right.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    constexpr Quaternion() = default;
    constexpr Quaternion(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}

    constexpr Quaternion operator*(Quaternion o) const {
        return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
                w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
    }
    constexpr Vector3 operator*(Vector3 v) const {
        Vector3 axis{x, y, z};
        Vector3 t = 2.0f * Vector3::Cross(axis, v);
        return v + w * t + Vector3::Cross(axis, t);
    }

    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
    Quaternion Normalized() const;  // identity when there is nothing to normalise
    Vector3 EulerAngles() const;
    // The single turn that this rotation is: degrees about an axis.
    void ToAngleAxis(float& degrees, Vector3& axis) const;

    static Quaternion Euler(Vector3 degrees);
    static Quaternion Euler(float x, float y, float z) { return Euler({x, y, z}); }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    // Looks along `forward` with the head towards `up`; identity for a zero vector.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up);
    static Quaternion FromToRotation(Vector3 from, Vector3 to);
    static constexpr float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
    static float Angle(Quaternion a, Quaternion b);                // degrees, 0 to 180
    static Quaternion Slerp(Quaternion a, Quaternion b, float t);  // t clamped to 0..1
    static Quaternion SlerpUnclamped(Quaternion a, Quaternion b, float t);
    static Quaternion Lerp(Quaternion a, Quaternion b, float t);  // t clamped, normalised
    static Quaternion RotateTowards(Quaternion from, Quaternion to, float degrees);

    static const Quaternion Identity;
};

// Equal when both turn the same way, up to rounding.
constexpr bool operator==(Quaternion a, Quaternion b) { return Quaternion::Dot(a, b) > 0.999999f; }

inline constexpr Quaternion Quaternion::Identity{0, 0, 0, 1};

// A place and a direction.
struct Pose {
    Vector3 position;
    Quaternion rotation;
};

}  // namespace engine
