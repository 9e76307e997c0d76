#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "vehicles/IVehicle.h"

namespace game {

namespace DraxumCOnline::Orvennic {
class GunWeapon;
}

namespace TarnwickOnline {

// A gun of a map that any player of a room can use. Only the player who fires it sees its beam. Several can use it at
// the same time, as each device turns its own copy.
class Turret_Vehicle : public Component, public IVehicle {
public:
    static constexpr float ROTATE_HOR_SPEED = 5,
                           ROTATE_VER_SPEED = 5;  // degrees a second for each unit of drag in a usual frame

    // Shown and hidden while this device's player uses the gun.
    std::vector<Ref<GameObject>> _objectsToActive, _objectsToDeactive;
    Ref<Transform> _horizontalRotor, _verticalRotor;
    Vector2 _verticalLimits{-70, 12};  // degrees; below 0 is up

    VehicleType Type() const override { return VehicleType::Tank; }
    void SetNamePlate(const std::string&) override {}
    bool Activate(SeatType seat) override;
    void Deactivate() override;
    Transform& TargetTransform() override { return transform; }
    std::vector<Ref<GameObject>> Controls(const ViewController& view) const override;
    float Health() const override { return 100; }
    void DestroyMe() override {}  // nothing can destroy the gun

    void StartShooting();
    void StopShooting();

    void Start() override;
    void Update() override;

private:
    void Show(bool manned);

    Ref<DraxumCOnline::Orvennic::GunWeapon> _weapon;
    bool _shootingStarted = false, manned = false;
    Quaternion _startHorRotation, _startVerRotation;
};

}  // namespace TarnwickOnline

}  // namespace game
