#include "vehicles/riders/PedalTargetUpdater.h"

namespace game {

void PedalTargetUpdater::Wake() {
    if (_leftPedal && _rightPedal) _radius = Vector3::Distance(_leftPedal->Position(), _rightPedal->Position()) / 2;
    if (_center && _pedalRoot) _rotationAxis = _center->InverseTransformDirection(_pedalRoot->Right());
}

void PedalTargetUpdater::LateUpdate() {
    if (!_center || !_pedalRoot) return;
    Place(_leftTarget, _leftAngleOffset);
    Place(_rightTarget, _rightAngleOffset);
}

void PedalTargetUpdater::Place(const Ref<Transform>& target, float offset) const {
    if (!target) return;
    const Vector3 axis = _center->TransformDirection(_rotationAxis);
    const Vector3 arm = _center->InverseTransformDirection(_pedalRoot->Position() - _center->Position());
    const Vector3 flat = arm - _rotationAxis * Vector3::Dot(arm, _rotationAxis);
    const float angle = Vector3::SignedAngle(Vector3::Up, flat, _rotationAxis);
    const Vector3 way = Quaternion::AngleAxis(angle + offset, axis) * _pedalRoot->Up();
    target->SetPose(_center->Position() + way * (_radius + _targetOffset),
                    Quaternion::LookRotation(_pedalRoot->Forward(), way));
}

}  // namespace game
