#include "vehicles/Bike.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"

namespace game::Trundor {

void Bike::Wake() {
    BikeController::Wake();
    if (_engineSFX) RidingSound::Begin(*_engineSFX);
}

void Bike::OnDisable() {
    BikeController::OnDisable();
    if (!_engineSFX) return;
    _engineSFX->Stop();
    _engineSFX->volume = 0;
}

void Bike::Update() {
    BikeController::Update();
    const float speed = std::abs(SeenSpeed(CurrentSpeed));
    if (_engineSFX) riding.Follow(*_engineSFX, speed, _maxSpeed, playerIn);
    if (_steeringWheel && _wheelHolder && _wheelModel)
        _wheelModel->SetLocalEulerAngles({_wheelHolder->LocalEulerAngles().x, _steeringWheel->LocalEulerAngles().y,
                                          _wheelModel->LocalEulerAngles().z});
    const float part = Math::Clamp01(speed / std::max(_maxSpeed, 1.0f));
    _pedalAngle = std::fmod(_pedalAngle + Time().Delta() * _pedalRotationSpeed * part, 360.0f);
    if (_pedal) _pedal->SetLocalRotation(Quaternion::AngleAxis(_pedalAngle, Vector3::Right));
    MoveRider();
}

void Bike::MoveRider() {
    const auto put = [](const Ref<Transform>& goal, const Ref<Transform>& point, float above) {
        if (goal && point) goal->SetPosition(point->Position() + Vector3::Up * above);
    };
    put(_rightFootIK, _rightFootTarget, _yOffsetFoot);
    put(_leftFootIK, _leftFootTarget, _yOffsetFoot);
    put(_rightHandIK, _rightHandTarget, 0);
    put(_leftHandIK, _leftHandTarget, 0);
}

}  // namespace game::Trundor
