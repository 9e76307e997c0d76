#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/math/Quaternion.h"
#include "engine/net/NetworkStream.h"
#include "engine/render/ParticleSystem.h"

namespace game {

namespace DraxumCOnline::Orvennic {
class GunWeapon;
}

namespace TarnwickOnline {

class Car_Vehicle;

// The gun of the tank that only rooms have. It turns to where the driver looks, and fires every two seconds while he
// holds the button.
class Tank_Turret : public Component, public Streamed {
public:
    Ref<Transform> _cameraTransform;
    float _rotationSpeed = 5;  // share of the remaining way, per second
    Ref<ParticleSystem> _shootEffect;
    Ref<AudioSource> _shootSound;

    void StartShooting() { _shootingStarted = true; }
    void StopShooting() { _shootingStarted = false; }
    void Shoot();
    void ShowShot();  // plays the effect and the sound of a shot

    void Stream(NetworkStream& stream) override { stream.Sync(_netRotation); }

    void Wake() override;
    void Start() override { StartRoutine(Fire()); }
    void Update() override;

private:
    Routine Fire();
    void TurnToView();

    Ref<Car_Vehicle> _myTank;
    Ref<DraxumCOnline::Orvennic::GunWeapon> _weapon;
    Quaternion _netRotation;
    bool _shootingStarted = false;
};

}  // namespace TarnwickOnline

}  // namespace game
