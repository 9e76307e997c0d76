#pragma once

#include <vector>

#include "engine/net/PoseSmoother.h"
#include "online/session/GunType.h"
#include "online/session/PlayerState.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

class bl_GunManager;
class bl_NetworkGun;
class bl_PlayerAnimationsBase;
class bl_PlayerReferences;

// Shows the other players where a player is, what he does, which gun he holds and how he fires it.
class bl_PlayerNetwork : public bl_RealtimeHelper, public Streamed {
public:
    std::vector<Ref<bl_NetworkGun>> NetworkGuns;  // guns that others see in the player's hands, one at a time
    PlayerFPState FPState = PlayerFPState::Idle;  // animation of the hands
    Ref<Transform> HeadTarget;                    // the point that the player looks at
    float SmoothingDelay = 8;                     // how fast the avatar of another player follows on a moving floor

    // The gun in the hands of another player; null for this device's player, and while the hands are empty.
    bl_NetworkGun* CurrenGun() const { return shownGun.Get(); }
    Team RemoteTeam() const;

    // --- For the guns of this device's player ---
    void ReplicateFire(GunType weaponType, Vector3 hitPosition = {}, Vector3 inaccuracity = {});
    void OnFireUp(GunType weaponType);
    void SyncCustomProjectile(const ValueTable& data);  // for guns that do something else than shoot
    void SetWeaponBlocked(int blockState);              // 1: the hands are empty

    void Stream(NetworkStream& stream) override;

    void Wake() override;
    // A player who gets out of a vehicle appears at its door. The last pose that was heard is where he got in.
    void OnEnable() override {
        pose = {};
        ride = {};
    }
    void Update() override;

    static MethodTable Methods();

private:
    // A player's place on a moving floor, such as a car of the train or a gondola.
    struct Ride {
        int floor = 0;     // number of the floor on the map, the same on all devices; 0: the player stands on none
        Vector3 position;  // relative to the floor
        Quaternion rotation;
    };

    void FireSync(GunType weaponType, Vector3 hitPosition, Vector3 inaccuracity);
    void OnFireCancelled(GunType weaponType);
    void RPCFireCustom(const ValueTable& data);
    void RPCSetWBlocked(int blockState);

    void WriteState(NetworkStream& stream) const;
    PlayerFPState OwnHands() const;
    void ReadState(NetworkStream& stream);
    Ride OwnRide() const;
    bool GoAlong(float time);
    void ShowGun(int place);
    void ShowGun();
    bl_PlayerAnimationsBase* Body() const;

    PoseSmoother pose;
    PlayerState networkBodyState = PlayerState::Idle;
    bool networkIsGrounded = true;
    Vector3 networkVelocity, networkHeadLookAt;
    Ride ride, shownRide;

    Ref<bl_PlayerReferences> parts;
    Ref<bl_GunManager> guns;
    Ref<bl_NetworkGun> shownGun;
    int shownPlace = -1;  // place in the player's list of guns; -1: none
    bool isWeaponBlocked = false;
    bool flows = false;  // water, flames or paint come out of the gun
};

}  // namespace game::TarnwickOnline
