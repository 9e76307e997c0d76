#pragma once

#include "engine/base/Transform.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

namespace game::TarnwickOnline {

// Angles, directions and springs of the matches in rooms. Angles are in degrees.
struct bl_MathUtility {
    enum class Axis { X, Y };

    static Vector3 Gravity();
    // How far along the way from a to b the value lies: 0 to 1 between them.
    static float InverseLerp(Vector3 a, Vector3 b, Vector3 value);
    static Quaternion ClampRotationAroundAxis(Quaternion rotation, float min, float max, Axis axis);
    // Clamps to a range that may pass 360. An angle outside becomes the nearer end.
    static float Clamp360Angle(float angle, float min, float max);
    static float GetNearestBetweenTwo(float value, float a, float b);
    static float ClampAngle(float angle, float min, float max);
    static float WrapAngle(float angle);  // from -180 to 180
    static float AngleAroundAxis(Vector3 dirA, Vector3 dirB, Vector3 axis);
    static float AngleSigned(Vector3 first, Vector3 second, Vector3 normal);
    static bool Approximately(float a, float b, float tolerance);
    // Positive on one side of the view, negative on the other.
    static float LookAtAngle(Vector3 from, Vector3 forward, Vector3 to);
    static float LookAtAngleHorizontal(Vector3 from, Vector3 forward, Vector3 to);
    static Vector3 CalculateDrag(Vector3 velocity);
    // Overshoots, and comes to rest at `to` when t is 1.
    static float Spring(float from, float to, float t);
    static Vector3 Spring(Vector3 from, Vector3 to, float t);
};

// A value that swings to its end like a weight on a damped spring.
class bl_Spring {
public:
    float damping = 26, mass = 1, stiffness = 169;
    float startValue = 0, endValue = 0, initialVelocity = 0;
    float currentValue = 0;

    float Evaluate(float seconds);  // value after so many more seconds
    void UpdateEndValue(float value, float velocity);
    void SetValues(float start, float end);
    void Reset();

private:
    float springTime = 0;
};

}  // namespace game::TarnwickOnline
