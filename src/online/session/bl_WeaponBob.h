#pragma once

#include "engine/base/Transform.h"
#include "engine/math/Curve.h"

namespace game::TarnwickOnline {

// How a weapon swings with the player's steps. Angles are in degrees, amounts in metres.
struct bl_WeaponBobSettings {
    float WalkSpeedMultiplier = 1, EulerZAmount = 1, EulerXAmount = 0.7f, WalkOscillationAmount = 0.008f,
          WalkLerpSpeed = 8;
    float RunSpeedMultiplier = 1, RunEulerZAmount = 2, RunEulerXAmount = 1.2f, RunOscillationAmount = 0.016f,
          RunLerpSpeed = 10;
    float idleBobbingSpeed = 0.02f;
    bool pitchTowardUp = false;
    Curve rollCurve = Curve::Linear(0, 0, 1, 1), pitchCurve = Curve::Linear(0, 0, 1, 1);
};

// Swings the weapon of this device's player while he walks, and a little while he stands.
class bl_WeaponBob : public Component {
public:
    bl_WeaponBobSettings settings;
    float Intensitity = 1, rotationIntensity = 1;

    void Start() override;
    void Update() override;
    void PhysicsStep() override;

private:
    void ChooseMotion();
    void Swing();

    Vector3 midpoint, restAngles;
    float timer = 0, bobbingSpeed = 0, BobbingAmount = 0, lerp = 0, eulerZ = 0, eulerX = 0;
    float waveslice = 0, waveslice2 = 0;
};

}  // namespace game::TarnwickOnline
