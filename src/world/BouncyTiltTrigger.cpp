#include "world/BouncyTiltTrigger.h"

#include "engine/base/World.h"
#include "engine/input/Input.h"

namespace game {

void BouncyTiltTrigger::Start() { _initialLocalRotation = transform.LocalRotation(); }

void BouncyTiltTrigger::Update() {
    const float time = Time().Delta();
    _angularVelocity += (_angularVelocity * -damping - _currentTilt * stiffness) * time;
    _currentTilt = Vector3::ClampLength(_currentTilt + _angularVelocity * time, maxAngle);
    transform.SetLocalRotation(_initialLocalRotation * Quaternion::Euler(_currentTilt));
    if (Input().Pressed(Key::M)) Bounce();
}

void BouncyTiltTrigger::Bounce() { _angularVelocity += _targetDirection.Normalized() * strength * maxAngle; }

}  // namespace game
