#include "weapons/forms/OmniSideLasersWeapon.h"

#include "weapons/Bullet.h"
#include "weapons/Pool.h"
#include "weapons/forms/OmniTentacleAnimation.h"

namespace game {

void OmniSideLasersWeapon::OnEnable() {
    TakeButton(0, true);
    for (const auto& tentacle : _tentacleAnimations)
        if (tentacle) tentacle->MoveToStartPositions_Idle();
}

void OmniSideLasersWeapon::Start() {
    MorphSpecialWeapon::Start();
    _camera = Camera::Main();
}

void OmniSideLasersWeapon::Shoot() {
    if (_shootPoints.empty() || !_bulletsPool) return;
    _lastShootPointIndex = (_lastShootPointIndex + 1) % _shootPoints.size();
    const Transform& point = *_shootPoints[_lastShootPointIndex];
    GameObject& shot = _bulletsPool->GetFromPool();
    if (Bullet* bullet = shot.GetComponent<Bullet>()) bullet->damage = _damage;
    const Vector3 way = GetShootDirection(point);
    shot.GetTransform().SetParent(nullptr);
    shot.GetTransform().SetPose(point.Position(),
                                way == Vector3::Zero ? point.Rotation() : Quaternion::LookRotation(way));
    shot.SetActive(true);
    if (_lastShootPointIndex < _tentacleAnimations.size() && _tentacleAnimations[_lastShootPointIndex])
        _tentacleAnimations[_lastShootPointIndex]->PlayShootAnimation();
    PlayShot(_shootSound);
}

Vector3 OmniSideLasersWeapon::GetShootDirection(const Transform& point) const {
    if (!_camera) return point.Forward();
    const Ray view{_camera->transform.Position(), _camera->transform.Forward()};
    const RaycastHit hit = Physics().Raycast(view, _maxDistance, _layerMask, Triggers::Ignore);
    const Vector3 way = (hit ? hit.point : view.origin + view.direction * _maxDistance) - point.Position();
    return way.Length() < 0.00001f ? Vector3::Zero : way.Normalized();
}

}  // namespace game
