#pragma once

#include <cmath>

#include "engine/Forward.h"

namespace engine {

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegreesToRadians = Pi / 180.0f;
inline constexpr float RadiansToDegrees = 180.0f / Pi;

// A point or direction on a plane: screen positions, stick values, texture coordinates.
struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : x(x), y(y) {}

    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 o) {
        x += o.x;
        y += o.y;
        return *this;
    }
    constexpr Vector2& operator-=(Vector2 o) {
        x -= o.x;
        y -= o.y;
        return *this;
    }
    constexpr Vector2& operator*=(float s) {
        x *= s;
        y *= s;
        return *this;
    }
    constexpr Vector2& operator/=(float s) {
        x /= s;
        y /= s;
        return *this;
    }

    constexpr float SqrLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SqrLength()); }
    // Returns zero if the length is 1e-5 or less.
    Vector2 Normalized() const;

    static constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
    static float Distance(Vector2 a, Vector2 b);
    static float Angle(Vector2 from, Vector2 to);        // degrees, 0 to 180
    static float SignedAngle(Vector2 from, Vector2 to);  // degrees, positive anticlockwise
    static Vector2 Lerp(Vector2 a, Vector2 b, float t);  // t clamped to 0..1
    static Vector2 LerpUnclamped(Vector2 a, Vector2 b, float t);
    static Vector2 MoveTowards(Vector2 from, Vector2 to, float step);
    static Vector2 ClampLength(Vector2 v, float longest);

    static const Vector2 Zero, One, Up, Down, Left, Right;
};

constexpr Vector2 operator+(Vector2 a, Vector2 b) { return a += b; }
constexpr Vector2 operator-(Vector2 a, Vector2 b) { return a -= b; }
constexpr Vector2 operator*(Vector2 a, float s) { return a *= s; }
constexpr Vector2 operator*(float s, Vector2 a) { return a *= s; }
constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
constexpr Vector2 operator/(Vector2 a, float s) { return a /= s; }
// Equal when the squared difference is below 1e-10.
constexpr bool operator==(Vector2 a, Vector2 b) { return (a - b).SqrLength() < 1e-10f; }

inline constexpr Vector2 Vector2::Zero{0, 0}, Vector2::One{1, 1}, Vector2::Up{0, 1}, Vector2::Down{0, -1},
    Vector2::Left{-1, 0}, Vector2::Right{1, 0};

// A point, direction or scale in space: x right, y up, z forward (left-handed), in metres.
struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr explicit Vector3(Vector2 v) : x(v.x), y(v.y) {}
    constexpr explicit operator Vector2() const { return {x, y}; }

    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(Vector3 o) {
        x += o.x;
        y += o.y;
        z += o.z;
        return *this;
    }
    constexpr Vector3& operator-=(Vector3 o) {
        x -= o.x;
        y -= o.y;
        z -= o.z;
        return *this;
    }
    constexpr Vector3& operator*=(float s) {
        x *= s;
        y *= s;
        z *= s;
        return *this;
    }
    constexpr Vector3& operator/=(float s) {
        x /= s;
        y /= s;
        z /= s;
        return *this;
    }
    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }

    constexpr float SqrLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SqrLength()); }
    // Returns zero if the length is 1e-5 or less.
    Vector3 Normalized() const;
    // The same point with another height; 0 puts it on the ground plane.
    constexpr Vector3 WithY(float height) const { return {x, height, z}; }
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z); }

    static constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
    static constexpr Vector3 Cross(Vector3 a, Vector3 b) {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
    static constexpr Vector3 Scale(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    static constexpr Vector3 Min(Vector3 a, Vector3 b) {
        return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z};
    }
    static constexpr Vector3 Max(Vector3 a, Vector3 b) {
        return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y, a.z > b.z ? a.z : b.z};
    }
    static float Distance(Vector3 a, Vector3 b);
    // Degrees, 0 to 180; 0 when the product of the lengths is below 1e-15.
    static float Angle(Vector3 from, Vector3 to);
    // Degrees, -180 to 180, positive when turning from `from` to `to` is a positive turn about `axis`.
    static float SignedAngle(Vector3 from, Vector3 to, Vector3 axis);
    static Vector3 Lerp(Vector3 a, Vector3 b, float t);  // t clamped to 0..1
    static Vector3 LerpUnclamped(Vector3 a, Vector3 b, float t);
    static Vector3 Slerp(Vector3 a, Vector3 b, float t);  // turns the direction and blends the length
    static Vector3 MoveTowards(Vector3 from, Vector3 to, float step);
    static Vector3 RotateTowards(Vector3 from, Vector3 to, float radians, float lengthStep);
    static Vector3 Project(Vector3 v, Vector3 onto);
    static Vector3 ProjectOnPlane(Vector3 v, Vector3 normal);
    static Vector3 Reflect(Vector3 v, Vector3 normal);
    static Vector3 ClampLength(Vector3 v, float longest);
    // Follows a target like a damped spring that never overshoots. `velocity` is the state kept between calls;
    // `time` is roughly how long it takes to arrive, `step` the time since the last call.
    static Vector3 SmoothDamp(Vector3 from, Vector3 to, Vector3& velocity, float time, float step,
                              float topSpeed = INFINITY);

    static const Vector3 Zero, One, Up, Down, Left, Right, Forward, Back;
};

constexpr Vector3 operator+(Vector3 a, Vector3 b) { return a += b; }
constexpr Vector3 operator-(Vector3 a, Vector3 b) { return a -= b; }
constexpr Vector3 operator*(Vector3 a, float s) { return a *= s; }
constexpr Vector3 operator*(float s, Vector3 a) { return a *= s; }
constexpr Vector3 operator/(Vector3 a, float s) { return a /= s; }
// Equal when the squared difference is below 1e-10.
constexpr bool operator==(Vector3 a, Vector3 b) { return (a - b).SqrLength() < 1e-10f; }

inline constexpr Vector3 Vector3::Zero{0, 0, 0}, Vector3::One{1, 1, 1}, Vector3::Up{0, 1, 0}, Vector3::Down{0, -1, 0},
    Vector3::Left{-1, 0, 0}, Vector3::Right{1, 0, 0}, Vector3::Forward{0, 0, 1}, Vector3::Back{0, 0, -1};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;
};

}  // namespace engine
