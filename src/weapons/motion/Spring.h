#pragma once

#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Vector.h"

namespace game::Ombrevo {

struct SpringSettings {
    float damping = 15, stiffness = 150, mass = 1, speed = 1;

    static const SpringSettings Default;
};
inline constexpr SpringSettings SpringSettings::Default{};

// An additional force that acts for a number of frames.
struct HeldForce {
    Vector3 force;
    int frames = 0;

    Vector3 Force() const { return force; }
    int Frames() const { return frames; }
};

// A value that moves to its end value like a weight on a spring: it overshoots and then settles.
class Spring {
public:
    SpringSettings settings{16, 169, 1, 1};
    Vector3 initialVelocity, start, end;
    Vector3 currentValue, currentVelocity, currentAcceleration;
    float stepSize = 0.016393442f;  // longest time in seconds that is computed in one step

    Spring() = default;
    explicit Spring(SpringSettings settings) : settings(settings) {}

    void Reset();
    void Adjust(SpringSettings newSettings) { settings = newSettings; }
    void UpdateEndValue(Vector3 newEnd) { end = newEnd; }
    void UpdateEndValue(Vector3 newEnd, Vector3 velocity);
    void SetHeldForce(HeldForce force) { heldForce = force; }

    // Moves the value on by the time of this frame. Call it once a frame.
    Vector3 Evaluate();
    Vector3 Evaluate(SpringSettings newSettings);

private:
    void Step(float seconds);

    bool isFirstEvaluate = true;
    int hFrames = 0;  // frames for which the held force has acted
    HeldForce heldForce;
};

// Offsets as curves, one each for x, y and z. What they are plotted over depends on the use: seconds, shots, or an axis
// of input.
struct ACurves {
    float locationMultiplier = 1;
    SpringSettings locationSpring;
    std::vector<Curve> locationCurves;
    float rotationMultiplier = 1;
    SpringSettings rotationSpring;
    std::vector<Curve> rotationCurves;
};

struct AnimationCurveUtilities {
    // Returns zero unless there are exactly three curves.
    static Vector3 EvaluateCurves(const std::vector<Curve>& curves, float time);
};

}  // namespace game::Ombrevo
