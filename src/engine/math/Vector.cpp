#include "engine/math/Vector.h"

#include <algorithm>

#include "engine/math/Quaternion.h"

namespace engine {

namespace {

template <class V> V NormalizedOf(V v) {
    const float length = v.Length();
    return length > 1e-5f ? v / length : V();
}

template <class V> float AngleOf(V from, V to) {
    const float product = std::sqrt(from.SqrLength() * to.SqrLength());
    if (product < 1e-15f) return 0;
    return std::acos(std::clamp(V::Dot(from, to) / product, -1.0f, 1.0f)) * RadiansToDegrees;
}

template <class V> V MoveTowardsOf(V from, V to, float step) {
    const V way = to - from;
    const float distance = way.Length();
    return distance <= step || distance == 0 ? to : from + way * (step / distance);
}

template <class V> V ClampLengthOf(V v, float longest) {
    return v.SqrLength() > longest * longest ? v.Normalized() * longest : v;
}

}  // namespace

Vector2 Vector2::Normalized() const { return NormalizedOf(*this); }
float Vector2::Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
float Vector2::Angle(Vector2 from, Vector2 to) { return AngleOf(from, to); }
float Vector2::SignedAngle(Vector2 from, Vector2 to) {
    return std::copysign(Angle(from, to), from.x * to.y - from.y * to.x);
}
Vector2 Vector2::LerpUnclamped(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
Vector2 Vector2::Lerp(Vector2 a, Vector2 b, float t) { return LerpUnclamped(a, b, std::clamp(t, 0.0f, 1.0f)); }
Vector2 Vector2::MoveTowards(Vector2 from, Vector2 to, float step) { return MoveTowardsOf(from, to, step); }
Vector2 Vector2::ClampLength(Vector2 v, float longest) { return ClampLengthOf(v, longest); }

Vector3 Vector3::Normalized() const { return NormalizedOf(*this); }
float Vector3::Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }
float Vector3::Angle(Vector3 from, Vector3 to) { return AngleOf(from, to); }
float Vector3::SignedAngle(Vector3 from, Vector3 to, Vector3 axis) {
    return std::copysign(Angle(from, to), Dot(axis, Cross(from, to)));
}
Vector3 Vector3::LerpUnclamped(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
Vector3 Vector3::Lerp(Vector3 a, Vector3 b, float t) { return LerpUnclamped(a, b, std::clamp(t, 0.0f, 1.0f)); }

Vector3 Vector3::Slerp(Vector3 a, Vector3 b, float t) {
    if (t <= 0) return a;
    if (t >= 1) return b;
    const float lengthA = a.Length(), lengthB = b.Length();
    if (lengthA < 1e-5f || lengthB < 1e-5f) return LerpUnclamped(a, b, t);
    const Quaternion turn = Quaternion::SlerpUnclamped(Quaternion::Identity, Quaternion::FromToRotation(a, b), t);
    return turn * (a / lengthA) * (lengthA + (lengthB - lengthA) * t);
}

Vector3 Vector3::MoveTowards(Vector3 from, Vector3 to, float step) { return MoveTowardsOf(from, to, step); }

Vector3 Vector3::RotateTowards(Vector3 from, Vector3 to, float radians, float lengthStep) {
    const float lengthFrom = from.Length(), lengthTo = to.Length();
    if (lengthFrom < 1e-5f || lengthTo < 1e-5f) return MoveTowards(from, to, lengthStep);
    const float between = Angle(from, to) * DegreesToRadians;
    const float part = between < 1e-6f ? 1 : std::min(1.0f, radians / between);
    const float length = lengthFrom + std::clamp(lengthTo - lengthFrom, -lengthStep, lengthStep);
    return Slerp(from / lengthFrom, to / lengthTo, part) * length;
}

Vector3 Vector3::Project(Vector3 v, Vector3 onto) {
    const float square = onto.SqrLength();
    return square < 1e-15f ? Zero : onto * (Dot(v, onto) / square);
}
Vector3 Vector3::ProjectOnPlane(Vector3 v, Vector3 normal) { return v - Project(v, normal); }
Vector3 Vector3::Reflect(Vector3 v, Vector3 normal) { return v - 2 * Dot(v, normal) * normal; }
Vector3 Vector3::ClampLength(Vector3 v, float longest) { return ClampLengthOf(v, longest); }

Vector3 Vector3::SmoothDamp(Vector3 from, Vector3 to, Vector3& velocity, float time, float step, float topSpeed) {
    if (step <= 0) return from;
    time = std::max(0.0001f, time);
    const float omega = 2 / time;
    const float x = omega * step;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const Vector3 away = ClampLength(from - to, topSpeed * time);
    const Vector3 target = from - away;
    const Vector3 push = (velocity + away * omega) * step;
    velocity = (velocity - push * omega) * decay;
    Vector3 result = target + (away + push) * decay;
    if (Dot(to - from, result - to) > 0) {  // would overshoot
        result = to;
        velocity = Zero;
    }
    return result;
}

}  // namespace engine
