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

// A space ship. It has no weight: it glides on a little when its pilot lets go, and turns to where he looks. It has one
// pilot and no other seats. If two players board it at once, the one who becomes its owner flies.
class StartShip_Vehicle : public Component, public IVehicle, public Hittable, public Streamed, public RealtimeListener {
public:
    // Per second, in metres, degrees or radians.
    static constexpr float MOVE_SPEED = 145, ROTATION_SPEED = 10, ROTATION_AR_AXIS_SPEED = 10;
    static constexpr float NITRO_SPEED = 3;  // times the usual speed
    static constexpr float NITRO_USE_SPEED = 0.2f, NITRO_REFRESH_SPEED = 0.05f;

    // --- The designer's values ---
    bool _canUseNitro = true;
    std::vector<Ref<GameObject>> _objectsToActive;  // inside of the cockpit, shown to the pilot only
    std::vector<Ref<GameObject>> _nitroEffects;
    Ref<GameObject> _exhausts;
    Ref<Transform> _playerRoot;  // where the pilot sits

    float Nitro = 1;  // the reserve, 0 to 1
    Ref<bl_NamePlateDrawer> NicknamePlate;
    Ref<DraxumCOnline::Orvennic::GunWeapon> _weapon;
    Ref<DraxumCOnline::Orvennic::TriggerablesManager> triggers;  // only on a ship with several weapons

    bool isLaunched = false;  // the hangar is launching the ship: nobody can steer it or get out

    static inline Static<Event<StartShip_Vehicle&>> OnBoarded;  // raised when this device's player boards a ship
    static StartShip_Vehicle* Flown();                          // the ship that this device's player flies, or null
    static StartShip_Vehicle* FlownBy(const NetPlayer& pilot);  // the same for any player

    // --- Controls ---
    void LaunchNitro();
    void StopNitro();
    void RotateAroundAxis(bool right);  // for one physics step
    void StartShooting();
    void StopShooting();
    void Shoot();
    void FireMissile();
    void ChangeWeaponGroup();  // switches between missiles on a button of their own, and all weapons on one
    void HealMe() { health = 100; }
    void ForceMoveTo(const Transform& point);
    bool IsOverGround() const;  // elsewhere a player who gets out falls to his death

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

    // The ship still flies when it has no health left.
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
    bool isOurs = false;  // the server has confirmed that this device's player flies it
    int _lastDamageOwner = -1;
};

}  // namespace TarnwickOnline

}  // namespace game
