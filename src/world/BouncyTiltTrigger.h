#pragma once

#include "engine/base/Component.h"
#include "engine/math/Quaternion.h"

namespace game {

// Something on a spring: a push tilts it, and it swings back to rest.
class BouncyTiltTrigger : public Component {
public:
    float stiffness = 10, damping = 2;
    float maxAngle = 25;  // degrees
    float strength = 1;
    Vector3 _targetDirection{-1, 0, 0};  // the axis about which a push tilts it

    void Bounce();

    void Start() override;
    void Update() override;

private:
    Quaternion _initialLocalRotation;
    Vector3 _angularVelocity, _currentTilt;  // degrees
};

}  // namespace game
