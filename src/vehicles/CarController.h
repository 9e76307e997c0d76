#pragma once

#include "core/Hit.h"
#include "engine/ui/Text.h"
#include "online/vehicles/VehicleSeats.h"
#include "vehicles/RoomVehicle.h"
#include "vehicles/kit/Car.h"

namespace game {

class Car_Turret;
class CharacterHealth;
class EvilVehicleBrain;
class InteractableGravyObject;
namespace TarnwickOnline {
class bl_NamePlateDrawer;
}

namespace Trundor {

class VehiclePassengerActivator;
class VehicleSFX;

// A car as the game has it: it knows who sits in it, has health, burns and bursts, and tows what is roped to it.
class CarController : public RoomVehicle<Car>, public Hittable {
public:
    bool isCharacter = false;  // a rideable actor
    bool IsWeapon = false;     // stands still and shoots
    bool isPlatform = false;   // the tool gun may take hold of it
    bool playerIn = false;     // the same on all devices
    Event<bool> OnPlayerIn;
    Ref<GameObject> playerModel;
    Ref<CharacterHealth> characterHealth;  // of the player in it
    Ref<Text> _healthLabel;
    std::vector<Ref<CarController>> ropedCars;              // tied to this one
    std::vector<Ref<InteractableGravyObject>> ropeObjects;  // dragged along

    // --- Its parts, found when it wakes ---
    Ref<TarnwickOnline::VehicleSeats> Seats;  // without them there is always room
    Ref<Car_Turret> Turret;
    Ref<VehiclePassengerActivator> PassengerActivator;  // without it he sees what the driver sees
    Ref<EvilVehicleBrain> evilVehicleBrain;

    bool IsCombatActor() const { return combatActor; }
    bool IsPublicTransport() const;
    float Health() const { return health; }

    // Called by name, on all devices of a room.
    virtual void SetPlayerIn(bool inside);
    void Damage(float hitPoints, const CallInfo& info);
    void SetNamePlate(const std::string& nickname);

    Kind HitKind() const override { return Kind::Vehicle; }
    void TakeHit(const Hit& hit) override;

    void DestroyMe();        // bursts; nobody in it survives
    void SetMassToDouble();  // a parked car stands firm
    void SetMassToDefault();

    void UpdateSize() override;
    bool Skids(const Wheel& wheel) const override;

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void PhysicsStep() override;
    void Update() override;
    void OnDestroy() override;  // throws the player out

    static MethodTable Methods();

protected:
    Pedals ReadPedals() override;
    void TakeFireDamage() override;

private:
    bool IsTowed() const;
    void DragRopedObjects();
    void OnPlayerRespawned();
    void ShowHealth();
    void WakeNamePlate();
    void ShowNamePlate();  // to all but those in it
    Routine CheckSeats();  // frees those of players who are gone

    float defaultMass = 0;  // kilograms
    bool combatActor = false;
    bool blockActivateCharacterOnDestroy = false;
    Ref<TarnwickOnline::bl_NamePlateDrawer> _namePlateComponent;
    Ref<VehicleSFX> sounds;
};

}  // namespace Trundor

}  // namespace game
