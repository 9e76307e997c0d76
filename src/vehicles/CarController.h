#pragma once

#include "core/Hit.h"
#include "engine/base/Component.h"
#include "engine/math/Geometry.h"
#include "online/vehicles/VehicleSeats.h"

namespace game {

class Car_Turret;
class CharacterHealth;

namespace Trundor {

class VehiclePassengerActivator;

// What all driven things have in common.
class VehicleController : public Component, public Hittable {
public:
    bool isCharacter = false;  // a rideable actor
    bool IsWeapon = false;     // stands still and shoots
    bool BlockControl = false;
    bool playerIn = false;
    Ref<GameObject> playerModel;
    Ref<CharacterHealth> characterHealth;
    Ref<TarnwickOnline::VehicleSeats> Seats;  // without them there is always room
    Ref<Car_Turret> Turret;
    Ref<VehiclePassengerActivator> PassengerActivator;  // without it he sees what the driver sees

    engine::Bounds Bounds;  // of its looks, round its own place
    float Size = 0;         // metres, the longest side

    bool IsPublicTransport() const;
    void SetPlayerIn(bool inside);
    void SetMassToDouble();  // until the player is back: nobody pushes a parked car away
    void UpdateSize();       // after its looks have changed

    Kind HitKind() const override { return Kind::Vehicle; }
    void TakeHit(const Hit& hit) override;

    void Wake() override;

    static MethodTable Methods();

private:
    void SetMass(float kilograms);

    float defaultMass = 0;  // kilograms
};

class CarController : public VehicleController {
public:
    void OnDestroy() override;  // throws the player out
};

}  // namespace Trundor

// Flies a craft.
class FlyController : public Component, public Hittable {
public:
    Ref<GameObject> playerModel;
    Ref<Transform> cameraPivot;
    Vector3 cameraOffset;
    bool isAbleToNitro = false;
    bool playerIn = false;
    Ref<TarnwickOnline::VehicleSeats> Seats;
    Ref<Trundor::VehiclePassengerActivator> PassengerActivator;

    void SwitchActive(bool on) { SetEnabled(on); }
    void SetPlayerIn(bool inside) { playerIn = inside; }

    Kind HitKind() const override { return Kind::Vehicle; }
    void TakeHit(const Hit& hit) override;

    void OnDestroy() override;

    static MethodTable Methods();
};

}  // namespace game
