#include "online/vehicles/Tank_Turret.h"

#include "core/Authority.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Body.h"
#include "online/vehicles/Car_Vehicle.h"
#include "online/vehicles/guns/Weapon.h"

namespace game::TarnwickOnline {

void Tank_Turret::Wake() {
    _myTank = Ref<Car_Vehicle>(GetComponentInParent<Car_Vehicle>(true));
    _weapon = Ref<DraxumCOnline::Orvennic::GunWeapon>(GetComponentInChildren<DraxumCOnline::Orvennic::GunWeapon>(true));
    _netRotation = transform.Rotation();
}

void Tank_Turret::Update() {
    if (!MovesHere(gameObject)) {
        constexpr float haste = 14;  // share of the remaining way, per second
        transform.SetRotation(Quaternion::Lerp(transform.Rotation(), _netRotation, haste * Time().Delta()));
    } else if (_myTank && _myTank->Active) {
        TurnToView();
    } else {
        _netRotation = transform.Rotation();  // without a driver the turret turns and tips over with the hull
    }
}

// Turns the turret only to the side, so that it leans with the tank.
void Tank_Turret::TurnToView() {
    if (!_cameraTransform) return;
    const Vector3 way = _cameraTransform->Forward().WithY(0).Normalized();
    const Vector3 inPlane = transform.InverseTransformDirection(way).WithY(0).Normalized();
    if (inPlane == Vector3::Zero) return;
    const Quaternion goal = Quaternion::LookRotation(transform.TransformDirection(inPlane), transform.Up());
    _netRotation = Quaternion::Slerp(transform.Rotation(), goal, _rotationSpeed * Time().Delta());
    transform.SetRotation(_netRotation);
}

Routine Tank_Turret::Fire() {
    constexpr float pause = 2;  // seconds
    while (true) {
        while (!_shootingStarted) co_await NextFrame();
        Shoot();
        co_await Seconds(pause);
    }
}

void Tank_Turret::Shoot() {
    if (IsShared(gameObject) && _myTank)
        ViewOf(_myTank->gameObject)->Call(&Car_Vehicle::ShowShootEffect, Target::All.ViaServer());
    else
        ShowShot();
    const Vector3 muzzle = (_shootEffect ? _shootEffect->transform : transform).Position();
    if (_myTank && _myTank->MyRigidbody) _myTank->MyRigidbody->AddExplosionForce(250, muzzle, 10, 0.5f);
    if (_weapon) _weapon->Shoot();
}

void Tank_Turret::ShowShot() {
    if (_shootEffect) _shootEffect->Play();
    if (_shootSound) _shootSound->Play();
}

}  // namespace game::TarnwickOnline
