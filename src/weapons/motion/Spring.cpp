/*
 * Moves a value towards its target like a weight on a damped spring. Each Evaluate advances it by
 * the frame's time, cut into short steps to keep the movement stable on slow frames, so a second
 * call in the same frame moves it further.
 */
#include "weapons/motion/Spring.h"

#include <algorithm>

#include "engine/base/Clock.h"

namespace game::Ombrevo {

void Spring::Reset() {
    currentValue = start;
    currentVelocity = initialVelocity;
    currentAcceleration = Vector3::Zero;
}

// Replaces the present velocity too, but leaves value and acceleration, so the movement goes on
// from where it is.
void Spring::UpdateEndValue(Vector3 newEnd, Vector3 velocity) {
    end = newEnd;
    currentVelocity = velocity;
}

Vector3 Spring::Evaluate(SpringSettings newSettings) {
    settings = newSettings;
    return Evaluate();
}

Vector3 Spring::Evaluate() {
    if (heldForce.frames > 0 && ++hFrames == heldForce.frames) {
        hFrames = 0;
        heldForce = {};
    }
    if (isFirstEvaluate) {
        Reset();
        isFirstEvaluate = false;
    }
    const float time = Time().Delta() * settings.speed;
    if (time <= 0.001f) return currentValue;
    // At least a millisecond: if `time` is just above 0.001, the step would be nearly 0 and the number of steps would
    // have no limit.
    const float step = time > stepSize ? stepSize : std::max(time - 0.001f, 0.001f);
    const int count = int(std::ceil(time / step));
    for (int i = 0; i < count; ++i) Step(i < count - 1 ? step : time - step * float(count - 1));
    return currentValue;
}

// The mass must not be zero. The new velocity uses the mean of old and new acceleration, so the
// old one must be kept until then.
void Spring::Step(float t) {
    const Vector3 value = currentValue + currentVelocity * t + currentAcceleration * (t * t / 2);
    const Vector3 pull = (end + heldForce.force - value) * settings.stiffness;
    const Vector3 acceleration = (pull - currentVelocity * settings.damping) / settings.mass;
    currentVelocity += (currentAcceleration + acceleration) * (t / 2);
    currentValue = value;
    currentAcceleration = acceleration;
}

Vector3 AnimationCurveUtilities::EvaluateCurves(const std::vector<Curve>& curves, float time) {
    // One curve each for x, y and z; any other number, such as an empty list, means no movement.
    if (curves.size() != 3) return Vector3::Zero;
    return {curves[0](time), curves[1](time), curves[2](time)};
}

}  // namespace game::Ombrevo
