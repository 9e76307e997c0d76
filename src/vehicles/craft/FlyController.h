#pragma once

#include "core/Hit.h"
#include "engine/base/Component.h"
#include "engine/math/Quaternion.h"
#include "engine/net/NetworkStream.h"
#include "vehicles/IVehicle.h"

namespace game {

class CarExplosion;
class InteractableGravyObject;
class WeaponsController;
namespace TarnwickOnline {
class bl_NamePlateDrawer;
}

// Flies a craft: it lifts off when the pilot takes the controls, hangs in the air where he lets go of them, and turns
// only as he wants it to. FlyGameController tells it what he does.
class FlyController : public Component, public IVehicle, public Hittable, public Streamed {
public:
    // --- The designer's values ---
    Ref<Transform> cameraPivot;
    Vector3 cameraOffset;
    float lookRotationSpeed = 12;  // degrees a second for each unit of looking
    float rotationSpeed = 7;       // the same for rolling, as a multiple
    float moveSpeed = 900;         // metres a second for each second of a physics step
    float nitroSpeed = 1800;       // the same with the boost
    float groundCheckDist = 2;     // metres below modelPivot in which it stands on something
    Ref<Transform> modelPivot;     // without one its own place
    Ref<CarExplosion> explosion;   // its wreck, switched off
    bool isAbleToNitro = true;     // it has a boost
    Ref<GameObject> nitroFx;       // shown while that is on
    Ref<AudioSource> nitroSound, regularSound;
    Ref<WeaponsController> weaponsController;  // without one it is unarmed
    float propSpeed = 1;                       // turns its propellers while somebody is in it

    float health = 100;
    bool allowControls = false;  // it has taken off

    float Health() const override { return health; }
    bool IsManned() const;
    void HealMe() { health = 100; }
    void SwitchActive(bool on);  // for the pilot, not for passengers
    void Move(Vector3 direction, bool nitro);
    void Rotate(Vector3 direction);
    void Shoot();
    void SetRbKinematic(bool on);
    void DestroyMe() override;

    // --- The player on this device ---
    VehicleType Type() const override { return VehicleType::Ship; }
    bool Activate(SeatType seat) override;
    void Deactivate() override;
    Transform& TargetTransform() override { return transform; }
    std::vector<Ref<GameObject>> Controls(const ViewController& view) const override;

    // Called by name, on all devices of a room.
    void HearPlayerIn(bool inside, const CallInfo& info);
    void SetPlayerIn(bool inside) override;
    void Damage(float size, const CallInfo& info);
    void SetNamePlate(const std::string& nickname) override;

    Kind HitKind() const override { return Kind::Vehicle; }
    void TakeHit(const Hit& hit) override;

    void Stream(NetworkStream& stream) override;  // whether the pilot boosts

    void Wake() override;
    void Update() override;
    void PhysicsStep() override;
    void OnDestroy() override;

    static MethodTable Methods();

private:
    static constexpr float liftHeight = 5, liftTime = 1;  // metres, seconds

    bool StandsOnGround() const;
    void HoldHeading();
    void RunEngine(bool on);
    void BlendSounds(bool nitro);

    Ref<Body> rb;
    Ref<InteractableGravyObject> igo;
    Ref<TarnwickOnline::bl_NamePlateDrawer> namePlate;
    bool boosts = false;
    float lifting = 0;                             // seconds that are left
    float untilShot = 0;                           // seconds
    Quaternion heading, held;                      // as the pilot wants it, and as he did a physics step ago
    bool blockActivateCharacterOnDestroy = false;  // it has burst
};

}  // namespace game
