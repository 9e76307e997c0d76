/*
 * Makes rotations from angles, axes and directions, reads them back and blends them. Inverse and
 * the product with a vector need length 1, so results that can drift from it pass through
 * Normalized. A quaternion and its negative are the same rotation, so the blends flip one side
 * when the dot product is negative. LookRotation goes through FromAxes, or through FromToRotation
 * when `up` gives no side.
 */
#include "engine/math/Quaternion.h"

#include <algorithm>

namespace engine {

namespace {

// The rotation whose axes point along these three directions.
Quaternion FromAxes(Vector3 right, Vector3 up, Vector3 forward) {
    // Each case first finds a component that is large enough to divide by, because a small one
    // would magnify rounding errors; s is four times that component. Without any turn the trace is
    // 3, so s is 4 and w is 1. The axes must be perpendicular and of length 1.
    const float trace = right.x + up.y + forward.z;
    Quaternion q;
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        q = {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
    } else if (right.x > up.y && right.x > forward.z) {
        const float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
        q = {s / 4, (up.x + right.y) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
    } else if (up.y > forward.z) {
        const float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
        q = {(up.x + right.y) / s, s / 4, (forward.y + up.z) / s, (forward.x - right.z) / s};
    } else {
        const float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
        q = {(forward.x + right.z) / s, (forward.y + up.z) / s, s / 4, (right.y - up.x) / s};
    }
    return q.Normalized();
}

float Degrees0To360(float radians) {
    float degrees = radians * RadiansToDegrees;
    if (std::abs(degrees) < 1e-4f) return 0;  // avoids 359.9999 for a hair below zero
    // The arc functions give -180 to 180, so -90 becomes 270.
    return degrees < 0 ? degrees + 360 : degrees;
}

}  // namespace

Quaternion Quaternion::Normalized() const {
    const float square = Dot(*this, *this);
    if (std::abs(square - 1) < 1e-6f) return *this;  // most have length 1 already
    const float length = std::sqrt(square);
    // The negated test also catches NaN, so a broken rotation turns into identity instead of
    // spreading.
    if (!(length > 1e-6f) || std::isinf(length)) return Identity;
    return {x / length, y / length, z / length, w / length};
}

Quaternion Quaternion::Euler(Vector3 degrees) {
    const Vector3 half = degrees * (DegreesToRadians / 2);
    const Quaternion aboutX{std::sin(half.x), 0, 0, std::cos(half.x)};
    const Quaternion aboutY{0, std::sin(half.y), 0, std::cos(half.y)};
    const Quaternion aboutZ{0, 0, std::sin(half.z), std::cos(half.z)};
    // The rightmost factor acts first: z, then x, then y. EulerAngles is solved for this order, so
    // both have to change together.
    return aboutY * aboutX * aboutZ;
}

Vector3 Quaternion::EulerAngles() const {
    // Rounding can push the sine just past 1, where asin would give NaN.
    const float pitchSine = std::clamp(2 * (w * x - y * z), -1.0f, 1.0f);
    // Roll is reported as 0 and yaw carries both turns: pitch 90, yaw 50 and roll 20 read back as
    // 90, 30 and 0, which is the same rotation.
    if (std::abs(pitchSine) > 0.99999f)  // straight up or down: yaw and roll turn about the same axis
        return {Degrees0To360(std::copysign(Pi / 2, pitchSine)),
                Degrees0To360(std::atan2(2 * (w * y - x * z), 1 - 2 * (y * y + z * z))), 0};
    return {Degrees0To360(std::asin(pitchSine)),
            Degrees0To360(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y))),
            Degrees0To360(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    const Vector3 direction = axis.Normalized();
    if (direction.SqrLength() == 0) return Identity;
    const float half = degrees * DegreesToRadians / 2;
    const Vector3 part = direction * std::sin(half);
    return {part.x, part.y, part.z, std::cos(half)};
}

void Quaternion::ToAngleAxis(float& degrees, Vector3& axis) const {
    const Vector3 part{x, y, z};
    const float sine = part.Length();
    // The sine is not negative, so the angle lies between 0 and 360; a negative w gives more than
    // 180.
    degrees = 2 * std::atan2(sine, w) * RadiansToDegrees;
    axis = sine > 1e-6f ? part / sine : Vector3::Right;
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    forward = forward.Normalized();
    if (forward.SqrLength() == 0) return Identity;
    // Vanishes when `forward` runs along `up`, as when looking straight up.
    Vector3 right = Vector3::Cross(up, forward).Normalized();
    if (right.SqrLength() == 0) return FromToRotation(Vector3::Forward, forward);
    // Builds the upward axis anew, since the given `up` need not be perpendicular to `forward`.
    return FromAxes(right, Vector3::Cross(forward, right), forward);
}

Quaternion Quaternion::FromToRotation(Vector3 from, Vector3 to) {
    from = from.Normalized();
    to = to.Normalized();
    const float cosine = Vector3::Dot(from, to);
    // Here the formula at the end would have almost no length left to normalise.
    if (cosine < -0.99999f) {  // half a turn, about an upright axis if possible, so that nobody ends on his head
        Vector3 axis = Vector3::ProjectOnPlane(Vector3::Up, from);
        if (axis.SqrLength() < 1e-6f) axis = Vector3::Right;
        return AngleAxis(180, axis);
    }
    const Vector3 axis = Vector3::Cross(from, to);
    // This is the wanted quaternion up to its length: at 90 degrees the axis part and w are both
    // 1, and normalising makes them 0.7071, the sine and cosine of 45 degrees.
    return Quaternion{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}

float Quaternion::Angle(Quaternion a, Quaternion b) {
    // Uses the sine of the half angle, which stays exact for small angles.
    const Quaternion between = a.Inverse() * b;
    const float sine = Vector3{between.x, between.y, between.z}.Length();
    // Dropping the sign of w picks the shorter turn: 270 degrees count as 90.
    return 2 * std::atan2(sine, std::abs(between.w)) * RadiansToDegrees;
}

Quaternion Quaternion::SlerpUnclamped(Quaternion a, Quaternion b, float t) {
    float cosine = Dot(a, b);
    if (cosine < 0) {  // the short way
        b = {-b.x, -b.y, -b.z, -b.w};
        cosine = -cosine;
    }
    float partA = 1 - t, partB = t;
    // For nearly equal rotations the sine comes close to 0, so the plain weights serve instead of
    // a division by it.
    if (cosine < 0.9995f) {
        const float angle = std::acos(cosine), sine = std::sin(angle);
        partA = std::sin((1 - t) * angle) / sine;
        partB = std::sin(t * angle) / sine;
    }
    return Quaternion{a.x * partA + b.x * partB, a.y * partA + b.y * partB, a.z * partA + b.z * partB,
                      a.w * partA + b.w * partB}
        .Normalized();
}

Quaternion Quaternion::Slerp(Quaternion a, Quaternion b, float t) {
    return SlerpUnclamped(a, b, std::clamp(t, 0.0f, 1.0f));
}

// Blends in a straight line and needs no sines, but the turn is not quite even over t.
Quaternion Quaternion::Lerp(Quaternion a, Quaternion b, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float side = Dot(a, b) < 0 ? -t : t;
    return Quaternion{a.x * (1 - t) + b.x * side, a.y * (1 - t) + b.y * side, a.z * (1 - t) + b.z * side,
                      a.w * (1 - t) + b.w * side}
        .Normalized();
}

Quaternion Quaternion::RotateTowards(Quaternion from, Quaternion to, float degrees) {
    const float between = Angle(from, to);
    // Two rotations 90 degrees apart and a step of 30 give t = 1/3. The limit of 1 prevents
    // turning past `to`.
    return between < 1e-5f ? to : SlerpUnclamped(from, to, std::min(1.0f, degrees / between));
}

}  // namespace engine
