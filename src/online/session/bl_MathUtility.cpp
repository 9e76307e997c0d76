#include "online/session/bl_MathUtility.h"

#include <algorithm>
#include <cmath>

#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"

namespace game::TarnwickOnline {

Vector3 bl_MathUtility::Gravity() { return Physics().Gravity(); }

float bl_MathUtility::InverseLerp(Vector3 a, Vector3 b, Vector3 value) {
    const Vector3 way = b - a;
    return Vector3::Dot(value - a, way) / Vector3::Dot(way, way);
}

Quaternion bl_MathUtility::ClampRotationAroundAxis(Quaternion rotation, float min, float max, Axis axis) {
    const float w = std::abs(rotation.w) < 1e-6f ? 1e-6f : rotation.w;
    Quaternion turn(rotation.x / w, rotation.y / w, rotation.z / w, 1);
    float& part = axis == Axis::X ? turn.x : turn.y;
    const float angle = 2 * RadiansToDegrees * std::atan(part);
    part = std::tan(std::clamp(angle, min, max) / 2 * DegreesToRadians);
    return turn.Normalized();
}

float bl_MathUtility::Clamp360Angle(float angle, float min, float max) {
    const float reach = Math::Repeat(max - min, 360), at = Math::Repeat(angle - min, 360);
    if (max - min >= 360 || at <= reach) return angle;
    return at - reach < 360 - at ? max : min;
}

float bl_MathUtility::GetNearestBetweenTwo(float value, float a, float b) {
    return std::abs(value - a) < std::abs(value - b) ? a : b;
}

float bl_MathUtility::ClampAngle(float angle, float min, float max) {
    if (angle < -360) angle += 360;
    if (angle > 360) angle -= 360;
    return std::clamp(angle, min, max);
}

float bl_MathUtility::WrapAngle(float angle) {
    angle = std::fmod(angle, 360.0f);
    return angle > 180 ? angle - 360 : angle;
}

float bl_MathUtility::AngleAroundAxis(Vector3 dirA, Vector3 dirB, Vector3 axis) {
    const Vector3 up = axis.Normalized();
    dirA = dirA - up * Vector3::Dot(dirA, up);
    dirB = dirB - up * Vector3::Dot(dirB, up);
    if (dirA.Length() * dirB.Length() < 1e-15f) return 0;
    return AngleSigned(dirA, dirB, up);
}

float bl_MathUtility::AngleSigned(Vector3 first, Vector3 second, Vector3 normal) {
    return std::atan2(Vector3::Dot(normal, Vector3::Cross(first, second)), Vector3::Dot(first, second)) *
           RadiansToDegrees;
}

bool bl_MathUtility::Approximately(float a, float b, float tolerance) { return std::abs(a - b) < tolerance; }

float bl_MathUtility::LookAtAngle(Vector3 from, Vector3 forward, Vector3 to) {
    const Vector3 way = to - from;
    const float lengths = forward.Length() * way.Length();
    if (lengths == 0) return 0;
    const float angle = std::acos(std::clamp(Vector3::Dot(forward, way) / lengths, -1.0f, 1.0f)) * RadiansToDegrees;
    return Vector3::Cross(forward, way).y < 0 ? -angle : angle;
}

float bl_MathUtility::LookAtAngleHorizontal(Vector3 from, Vector3 forward, Vector3 to) {
    return LookAtAngle(from.WithY(0), forward.WithY(0), to.WithY(0));
}

Vector3 bl_MathUtility::CalculateDrag(Vector3 velocity) {
    return velocity.Normalized() * -(velocity.SqrLength() * 0.002405282f / 0.2f);
}

float bl_MathUtility::Spring(float from, float to, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float rest = 1 - t;
    const float swing = std::pow(rest, 2.2f) * std::sin(Pi * t * (0.2f + 2.5f * t * t * t));
    return from + (to - from) * (rest * 1.2f + 1) * (t + swing);
}

Vector3 bl_MathUtility::Spring(Vector3 from, Vector3 to, float t) {
    return {Spring(from.x, to.x, t), Spring(from.y, to.y, t), Spring(from.z, to.z, t)};
}

// --- The spring ---

float bl_Spring::Evaluate(float seconds) {
    springTime += seconds;
    const float t = springTime, d = endValue - startValue, u = initialVelocity;
    const float ratio = damping / (2 * std::sqrt(mass * stiffness)), speed = std::sqrt(stiffness / mass);
    float offset;
    if (ratio < 1) {
        const float swing = speed * std::sqrt(1 - ratio * ratio);
        offset = std::exp(-ratio * speed * t) *
                 (d * std::cos(swing * t) + (ratio * speed * d - u) / swing * std::sin(swing * t));
    } else if (ratio > 1) {
        const float root = speed * std::sqrt(ratio * ratio - 1);
        const float slow = -ratio * speed + root, fast = -ratio * speed - root;
        const float part = (-u - d * slow) / (fast - slow);
        offset = (d - part) * std::exp(slow * t) + part * std::exp(fast * t);
    } else {
        offset = std::exp(-speed * t) * (d + t * (speed * d - u));
    }
    return currentValue = endValue - offset;
}

void bl_Spring::UpdateEndValue(float value, float velocity) {
    startValue = currentValue;
    endValue = value;
    initialVelocity = velocity;
    springTime = 0;
}

void bl_Spring::SetValues(float start, float end) {
    startValue = start;
    endValue = end;
}

void bl_Spring::Reset() { springTime = currentValue = 0; }

}  // namespace game::TarnwickOnline
