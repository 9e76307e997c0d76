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

// A craft that a player flies: it lifts off when the pilot takes the controls, hangs in the air while he touches none,
// and turns only as he steers. FlyGameController tells it what he does.
class FlyController : public Component, public IVehicle, public Hittable, public Streamed {
public:
    // --- The designer's values ---
    Ref<Transform> cameraPivot;
    Vector3 cameraOffset;
    float lookRotationSpeed = 0.24f;  // degrees for each unit of looking
    float rotationSpeed = 84;         // degrees a second by which it rolls
    float moveSpeed = 18;             // metres a second
    float nitroSpeed = 36;            // moveSpeed with the boost
    float groundCheckDist = 2;        // metres below modelPivot within which ground counts as stood upon
    Ref<Transform> modelPivot;        // null: the craft's own place
    Ref<CarExplosion> explosion;      // the wreck, switched off
    bool isAbleToNitro = true;        // the craft has a boost
    Ref<GameObject> nitroFx;          // shown while the boost is on
    Ref<AudioSource> nitroSound, regularSound;
    Ref<WeaponsController> weaponsController;  // null: the craft is unarmed
    float propSpeed = 1;                       // speed of the propellers while somebody is inside

    float health = 100;
    bool allowControls = false;  // the craft has taken off

    float Health() const override { return health; }
    void HealMe() { health = 100; }
    void SwitchActive(bool on);  // called for the pilot, not for passengers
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

    void Stream(NetworkStream& stream) override;  // whether the pilot uses the boost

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
    float lifting = 0;                             // seconds until the craft has taken off; 0: it doesn't lift off now
    float untilShot = 0;                           // seconds until the next shot
    Quaternion heading, held;                      // rotation that the pilot wants now, and one physics step ago
    bool blockActivateCharacterOnDestroy = false;  // the craft has exploded
};

}  // namespace game
