#pragma once

#include "engine/base/Transform.h"
#include "engine/math/Curve.h"

namespace game::TarnwickOnline {

class bl_Gun;

// Holds a gun aside while this device's player runs and does not fire. Angles are in degrees.
class bl_WeaponMovements : public Component {
public:
    Vector3 moveTo, rotateTo;              // while the player runs
    Vector3 moveToReload, rotateToReload;  // while the player runs and reloads
    float accelerationMultiplier = 2.5f, InSpeed = 15, OutSpeed = 12, rotationSpeedMultiplier = 1;
    Curve accelerationCurve = Curve::EaseInOut(0, 0, 1, 1);

    void Wake() override;
    void LateUpdate() override;

private:
    bool IsRunning(const bl_Gun& gun) const;

    Vector3 restPosition;
    Quaternion restRotation;
    float acceleration = 1;
    bool defaultState = true;  // the gun is in its usual place
};

}  // namespace game::TarnwickOnline
