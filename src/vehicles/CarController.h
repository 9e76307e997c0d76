#pragma once

#include "core/Hit.h"
#include "engine/net/NetworkStream.h"
#include "engine/ui/Text.h"
#include "vehicles/IVehicle.h"
#include "vehicles/NetworkedVehicle.h"
#include "vehicles/kit/Car.h"

namespace game {

class Car_Turret;
class CharacterHealth;
class CombatActorBase;
class EvilVehicleBrain;
namespace TarnwickOnline {
class bl_NamePlateDrawer;
}

namespace Trundor {

class VehicleSFX;

// A car that players can drive. The Car of the kit simulates it; this class adds the players in it, damage, fire and
// explosion, ropes, and what is streamed to other devices.
class CarController : public NetworkedVehicle<Car>, public IVehicle, public Hittable, public Streamed {
public:
    bool isCharacter = false;  // this is the saddle of an actor that players ride
    bool IsWeapon = false;     // this is a gun with a seat: it never moves
    Event<bool> OnPlayerIn;
    Ref<CharacterHealth> characterHealth;  // hit points of the player inside
    Ref<Text> _healthLabel;

    // --- Its parts, found when it wakes ---
    Ref<Car_Turret> Turret;
    Ref<EvilVehicleBrain> evilVehicleBrain;

    bool IsCombatActor() const { return combatActor; }
    bool IsPublicTransport() const;
    bool HasComputerDriver() const;  // also while a player rides along in the driver's seat
    bool IsTowed() const;            // hangs on another vehicle that somebody drives, or that drives by itself
    // Metres a second, negative backwards. On the device that simulates the car this is `measured`; on others the body
    // has no speed, so it is that of the copy.
    float SeenSpeed(float measured) const;

    // Called by name, on all devices of a room.
    void HearPlayerIn(bool inside, const CallInfo& info);
    void SetPlayerIn(bool inside) override;
    void Damage(float hitPoints, const CallInfo& info);
    void SetNamePlate(const std::string& nickname) override;

    // --- The player on this device (CarController.Boarding.cpp) ---
    VehicleType Type() const override;
    bool Activate(SeatType seat) override;
    void Deactivate() override;
    bool HoldsPlayer() const override;
    Transform& TargetTransform() override;
    std::vector<Ref<GameObject>> Controls(const ViewController& view) const override;

    Kind HitKind() const override { return Kind::Vehicle; }
    void TakeHit(const Hit& hit) override;

    float Health() const override { return health; }
    void DestroyMe() override;
    void SetMassToDouble();  // for parked cars, so that they are not pushed about easily
    void SetMassToDefault();

    void UpdateSize() override;
    bool Skids(const Wheel& wheel) const override;

    void Stream(NetworkStream& stream) override;  // steering, gear, skidding and the like; not the pose

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void PhysicsStep() override;
    void Update() override;
    void OnDestroy() override;  // throws the player out

    static MethodTable Methods();

protected:
    Pedals ReadPedals() override;
    void TakeFireDamage() override;

private:
    bool LookFrom(SeatType seat);
    CombatActorBase* Mount() const;  // the actor that is ridden; null for cars
    void FollowDriver();
    void ReleasePedals();
    void Rest();
    void OnPlayerRespawned();
    void ShowHealth();
    void WakeNamePlate();
    void ShowNamePlate();  // shown to all players except those in the car

    float defaultMass = 0;  // kilograms; 0 if the vehicle is a part of something else that has its own mass
    float ownersSteerAngle = 0;
    bool combatActor = false;
    bool blockActivateCharacterOnDestroy = false;  // the car has exploded
    Ref<TarnwickOnline::bl_NamePlateDrawer> _namePlateComponent;
    Ref<VehicleSFX> sounds;
};

}  // namespace Trundor

}  // namespace game
