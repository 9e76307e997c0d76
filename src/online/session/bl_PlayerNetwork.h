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

// Shows the others where a player is, what he does, which gun he holds and how he fires it.
class bl_PlayerNetwork : public bl_RealtimeHelper, public Streamed {
public:
    std::vector<Ref<bl_NetworkGun>> NetworkGuns;  // what others see in his hands, one of them at a time
    PlayerFPState FPState = PlayerFPState::Idle;  // what his hands do
    Ref<Transform> HeadTarget;                    // where he looks
    float SmoothingDelay = 8;                     // how fast he follows on a moving train

    // The gun in the hands of another player; null for the own one, and while his hands are empty.
    bl_NetworkGun* CurrenGun() const { return shownGun.Get(); }
    Team RemoteTeam() const;

    // --- For the guns of the own player ---
    void ReplicateFire(GunType weaponType, Vector3 hitPosition = {}, Vector3 inaccuracity = {});
    void OnFireUp(GunType weaponType);
    void SyncCustomProjectile(const ValueTable& data);  // of a gun that does something else than shoot
    void SetWeaponBlocked(int blockState);              // 1: his hands are empty

    void Stream(NetworkStream& stream) override;

    void Wake() override;
    void Update() override;

    static MethodTable Methods();

private:
    // The parts of the train on which one can stand. The numbers are sent.
    enum class TrainPart : uint8_t { None, Root, Platform };
    struct TrainPose {
        TrainPart part = TrainPart::None;
        Vector3 position;  // on it
        Quaternion rotation;
    };

    void FireSync(GunType weaponType, Vector3 hitPosition, Vector3 inaccuracity);
    void OnFireCancelled(GunType weaponType);
    void RPCFireCustom(const ValueTable& data);
    void RPCSetWBlocked(int blockState);

    void WriteState(NetworkStream& stream) const;
    PlayerFPState OwnHands() const;
    void ReadState(NetworkStream& stream);
    static TrainPose OwnTrainPose();
    static Transform* Find(TrainPart part);
    bool RideTrain(float time);
    void ShowGun(int place);
    void ShowGun();
    bl_PlayerAnimationsBase* Body() const;

    PoseSmoother pose;
    PlayerState networkBodyState = PlayerState::Idle;
    bool networkIsGrounded = true;
    Vector3 networkVelocity, networkHeadLookAt;
    TrainPose onTrain, shownOnTrain;

    Ref<bl_PlayerReferences> parts;
    Ref<bl_GunManager> guns;
    Ref<bl_NetworkGun> shownGun;
    int shownPlace = -1;  // among the guns of the player
    bool isWeaponBlocked = false;
};

}  // namespace game::TarnwickOnline
