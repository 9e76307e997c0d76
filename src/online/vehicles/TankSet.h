#pragma once

// No scene of the game has any of these components.

#include "engine/base/Event.h"
#include "engine/ui/Pointer.h"
#include "vehicles/tank/SimpleKit.h"

namespace game {

namespace Trundor {
class CarController;
}

// Tanks and cars for scenes in which every device plays for itself: nothing is sent, and shells harm nobody.
namespace TarnwickOnline {

class TankShootButton : public Component, public HandlesPress {
public:
    Event<> ButtonPressed;

    void OnPointerDown(Pointer&) override { ButtonPressed(); }
    void OnPointerUp(Pointer&) override {}
};

class Projectile : public TankKit::Shell {
public:
    void OnCollisionEnter(const Collision& collision) override;
};

class GunsController : public TankKit::Gun {
public:
    void Shoot();
};

class TurretController : public TankKit::Turret {};

// A tank that is driven by the player who sits in the car on the same object.
class TanksController : public TankKit::Tank {
public:
    Ref<Trundor::CarController> carController;
    Ref<TankShootButton> shootButton;  // set while somebody drives
    Ref<GunsController> gunsController;
    Ref<TurretController> turretController;

    void Shoot();
    void Update() override;

protected:
    void ReadInput() override;

private:
    void BindButton();
};

class TanksAntiStuckSystem : public TankKit::AntiStuck {};

class TanksDamageController : public TankKit::TrackBreaker {};

class Mine : public Component {
public:
    float explosionForce = 5000;  // newton seconds along each axis
};

// The zone below a track. A mine that gets into it breaks the track.
class TrackDamage : public Component {
public:
    Ref<Transform> spawnPoint;  // where the broken track is put
    TankKit::TrackBreaker::Tracks track = TankKit::TrackBreaker::Tracks::leftTrack;

    void Start() override;
    void OnTriggerEnter(Collider& other) override;

private:
    Ref<TanksDamageController> damage;
};

class VehicleController : public TankKit::Car {};
class VehiclesManager : public TankKit::VehicleSwitch {};
class CameraOrbit : public TankKit::OrbitCamera {};
class BillboardFX : public TankKit::Billboard {};

class VehiclesAntiStuckSystem : public TankKit::AntiStuck {};

}  // namespace TarnwickOnline

}  // namespace game
