#include "weapons/forms/OmniTentacleAnimation.h"

namespace game {

Quaternion OmniTentacleAnimation::Turned(float yaw) const {
    const Vector3 now = transform.LocalEulerAngles();
    return Quaternion::Euler(now.x, yaw, now.z);
}

void OmniTentacleAnimation::MoveToStartPositions_Idle() {
    Tweens::Kill(transform);
    if (_idlePositions.size() < 2 || _idleYRotations.size() < 2) return;
    Tweens::RotateLocal(transform, Turned(_idleYRotations[0]), 0.15f);
    Tweens::MoveLocal(transform, _idlePositions[0], 0.15f).OnComplete([this] { Sway(); });
}

void OmniTentacleAnimation::Sway() {
    Tweens::MoveLocal(transform, _idlePositions[1], 1.2f).Ease(Ease::InOutSine).Yoyo();
    Tweens::RotateLocal(transform, Turned(_idleYRotations[1]), 1.2f).Ease(Ease::InOutSine).Yoyo();
}

void OmniTentacleAnimation::PlayShootAnimation() {
    Tweens::Kill(transform);
    _defaultLocalPosition = transform.LocalPosition();
    _defaultRotation = transform.LocalEulerAngles();
    const float time = _animDuration * _animSpeed;
    Tweens::MoveLocal(transform, _defaultLocalPosition + Vector3(0, _zLocalOffset, 0) * _power, time)
        .Delay(_shootDelay)
        .Yoyo(2);
    const Vector3 turned = _defaultRotation + Vector3(0, _yLocalRotation, _xLocalRotation) * _power;
    Tweens::RotateLocal(transform, Quaternion::Euler(turned), time).Delay(_shootDelay).Yoyo(2).OnComplete([this] {
        MoveToStartPositions_Idle();
    });
}

void OmniTentacleAnimation::OnDisable() { Tweens::Kill(transform); }

void WeaponShootAnimation::Start() {
    _defaultLocalPosition = transform.LocalPosition();
    _defaultRotation = transform.LocalEulerAngles();
}

void WeaponShootAnimation::PlayAnimation() {
    Tweens::Kill(transform);
    const float time = _animDuration * _animSpeed;
    Tweens::MoveLocal(transform, _defaultLocalPosition + Vector3(0, 0, _zLocalOffset) * _power, time).Yoyo(2);
    const Vector3 turned = _defaultRotation + Vector3(0, 0, _xLocalRotation) * _power;
    Tweens::RotateLocal(transform, Quaternion::Euler(turned), time).Yoyo(2);
}

MethodTable WeaponShootAnimation::Methods() {
    return Component::Methods().With({{"PlayAnimation", &WeaponShootAnimation::PlayAnimation}});
}

}  // namespace game
