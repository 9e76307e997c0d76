#pragma once

#include <string>
#include <vector>

#include "core/Hit.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"
#include "vehicles/IVehicle.h"

namespace game {

class NetPlayer;
class VehicleRemoteTransformInterpolator;
namespace DraxumCOnline::Orvennic {
class GunWeapon;
class TriggerablesManager;
}  // namespace DraxumCOnline::Orvennic

namespace TarnwickOnline {

class bl_NamePlateDrawer;

// A space ship. Nothing pulls it down: it glides on a little where its pilot lets go, and turns as he looks. It has one
// pilot and no seats; of two who board it at once, the one who owns it in the end flies.
class StartShip_Vehicle : public Component, public IVehicle, public Hittable, public Streamed, public RealtimeListener {
public:
    // A second, in metres, degrees or radians.
    static constexpr float MOVE_SPEED = 145, ROTATION_SPEED = 10, ROTATION_AR_AXIS_SPEED = 10;
    static constexpr float NITRO_SPEED = 3;  // times as fast
    static constexpr float NITRO_USE_SPEED = 0.2f, NITRO_REFRESH_SPEED = 0.05f;

    // --- The designer's values ---
    bool _canUseNitro = true;
    std::vector<Ref<GameObject>> _objectsToActive;  // what its pilot sees of it from inside
    std::vector<Ref<GameObject>> _nitroEffects;
    Ref<GameObject> _exhausts;
    Ref<Transform> _playerRoot;  // where he sits

    float Nitro = 1;  // the reserve, 0 to 1
    Ref<bl_NamePlateDrawer> NicknamePlate;
    Ref<DraxumCOnline::Orvennic::GunWeapon> _weapon;
    Ref<DraxumCOnline::Orvennic::TriggerablesManager> triggers;  // of a ship with several weapons

    bool isLaunched = false;  // the carrier shoots it out: nobody steers it, nor gets out

    static inline Static<Event<StartShip_Vehicle&>> OnBoarded;  // by the player of this device
    static StartShip_Vehicle* Flown();                          // by the player of this device; null for none
    static StartShip_Vehicle* FlownBy(const NetPlayer& pilot);  // the same for any player

    // --- Controls ---
    void LaunchNitro();
    void StopNitro();
    void RotateAroundAxis(bool right);  // for one physics step
    void StartShooting();
    void StopShooting();
    void Shoot();
    void FireMissile();
    void ChangeWeaponGroup();  // missiles by themselves, or all at once
    void HealMe() { health = 100; }
    void ForceMoveTo(const Transform& point);
    bool IsOverGround() const;  // elsewhere who gets out falls until he dies

    // --- IVehicle ---
    VehicleType Type() const override { return VehicleType::Ship; }
    bool HasRoom() const override { return !playerIn; }
    bool HoldsPlayer() const override { return isLaunched; }
    void SetNamePlate(const std::string& nickname) override;
    bool Activate(SeatType seat) override;
    void Deactivate() override;
    Transform& TargetTransform() override { return transform; }
    std::vector<Ref<GameObject>> Controls(const ViewController& view) const override;
    float Health() const override { return health; }
    void DestroyMe() override;

    // It stays in play without any health left.
    void Damage(float size, int ownerId);
    Kind HitKind() const override { return Kind::Vehicle; }
    void TakeHit(const Hit& hit) override;

    void Stream(NetworkStream& stream) override;
    void OnOwnershipPassed(NetworkView& view, int previousOwner) override;
    void OnOwnershipFailed(int view) override;

    void Wake() override;
    void Start() override;
    void PhysicsStep() override;
    void Update() override;
    void OnDestroy() override;

    static MethodTable Methods();

private:
    NetPlayer* Pilot() const;
    void Look(Vector3 direction);
    void Move(Vector3 direction, bool nitro);
    void ShowPilot();
    void TakeWeapons();
    void Aim();
    void ComeDown();
    void LeaveToWinner();
    Routine ComeToRest();
    Routine Shooting();

    Ref<Body> _rigidbody;
    Ref<VehicleRemoteTransformInterpolator> motion;
    float health = 100;
    bool _nitroUsing = false, _shootingStarted = false;
    bool isOurs = false;  // the room has agreed that this player flies
    int _lastDamageOwner = -1;
};

}  // namespace TarnwickOnline

}  // namespace game
