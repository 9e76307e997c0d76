#pragma once

#include "engine/base/Transform.h"
#include "engine/math/Curve.h"

namespace game::TarnwickOnline {

// Lets the weapon of this device's player lag behind when he turns, lean when he steps aside and dip when he lands.
class bl_WeaponSway : public Component {
public:
    float maxAmount = 0.05f;  // metres
    float delayAmplitude = 2, pushAmplutide = 0.2f;
    float sideAngleAmplitude = 4;  // degrees
    float Smoothness = 3, m_ReturnSpeed = 5, aimMultiplier = 0.05f;
    float m_time = 0.2f;                       // seconds that a dip takes
    float SliderAmount = 12, DownAmount = 13;  // degrees of the deepest dip, to a side and down
    Curve downCurve = Curve::EaseInOut(0, 0, 1, 1);

    void SetMotionMultiplier(float multiplier) { amplitudeMultiplier = multiplier; }
    void UseAimSettings() { amplitudeMultiplier = aimMultiplier; }
    void ResetSettings() { amplitudeMultiplier = 1; }
    void OnSmallImpact(float amount);  // metres that the player fell

    void Wake() override;
    void Update() override;

private:
    void OnAim(bool on) { isAiming = on; }
    void OnChangeWeapon() { isAiming = false; }

    float amplitudeMultiplier = 1;
    Vector3 restPosition, restAngles;
    Quaternion restRotation;
    bool isAiming = false;
    Vector3 dip;        // degrees
    float dipPart = 1;  // part of the dip's time that is over
};

}  // namespace game::TarnwickOnline
