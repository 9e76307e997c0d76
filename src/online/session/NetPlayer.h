#pragma once

#include <map>
#include <optional>

#include "core/LootType.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/net/NetworkStream.h"
#include "engine/render/MeshRenderer.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_PlayerHealthManagerBase.h"
#include "player/LocalPlayer.h"
#include "player/RolesConfig.h"

namespace game {

class GameInputHandler;
class JeckPackBahavior;
class Policeman;
namespace TarnwickOnline {
class WeaponGravyGun;
class bl_FirstPersonController;
class bl_FirstPersonControllerBase;
}  // namespace TarnwickOnline

// Avatar of a player in a room: of the player on this device or of another one.
class NetPlayer : public Component, public LocalPlayer, public Streamed {
public:
    static NetPlayer* Instance() { return instance->Get(); }  // avatar of the player on this device
    static NetPlayer* Of(int player);  // by the player's number in the room; null if he has no body
    // Role of this device's player in the role-play city; null without a role.
    static const RolesConfig::Role* OwnRole() { return Instance() && Instance()->Role ? &*Instance()->Role : nullptr; }

    // --- Parts of the avatar ---
    Ref<TarnwickOnline::bl_FirstPersonController> Controller;
    Ref<TarnwickOnline::bl_PlayerHealthManagerBase> Health;
    Ref<TarnwickOnline::bl_GunManager> Weapons;
    Ref<TarnwickOnline::WeaponGravyGun> WeaponGravyGun;
    Ref<GameInputHandler> BuildingSystem;
    Ref<JeckPackBahavior> Jetpack;
    Ref<GameObject> remoteJetPack;          // the jetpack that others see
    Ref<MeshRenderer> _globalBodyRenderer;  // the body that others see
    Ref<GameObject> view;                   // all that others see of the player
    Ref<GameObject> shockedSound;
    Ref<Policeman> policeman;  // only while the player's role is policeman

    // --- State ---
    TeamType Team = TeamType::None;
    std::optional<RolesConfig::Role> Role;  // role in the role-play city; none without one
    bool InsideVehicle = false;
    bool IsInPrison = false;
    // Raised only on the player's own device: he has killed somebody or stunned a peaceful player; he was jailed.
    Event<Player&> OnKill;
    Event<> OnPutInTheJail;

    // Place of the player, also while a vehicle hides his body.
    Vector3 Whereabouts() const;

    void SetTeam(TeamType team);
    // Called on all devices by that of the player himself.
    void SetRole(RolesConfig::RoleType role, bool setWeaponAndSkin);
    void ResetRole();
    void SetSyncActive(bool shown);
    void EnterVehicle();
    void ExitVehicle();

    static constexpr int longestTerm = 30;  // seconds
    // Called when a policeman has caught this player. Only the device of the caught player heeds it.
    void PutInTheJail(Vector3 jailPosition, int term, const CallInfo& info);
    void StayInTheJail(Vector3 jailPosition);  // also for the next body of a player who died in jail
    static void OutFromTheJail();              // frees this device's player, also while he has no body

    static constexpr float longestStun = 15;  // seconds
    // Keeps the player from moving for so many seconds. Only his own device heeds it.
    void Stun(float seconds, int shooterView, const CallInfo& info = {});
    void CancellStun();
    bool IsStunned() const { return stun.IsRunning(); }
    // Call it when this device's player has stunned another one, whose device may then report that as a kill.
    void ExpectKillReport(const NetPlayer& stunned);
    void SwitchMovement(bool allow);

    // --- Only for the avatar of this device's player ---
    void ChangeWeapon(int index);
    bool IsSprayPaintWeapon(int index) const;
    void PickUpLoot(TarnwickOnline::LootType loot);
    // Takes the gun that does the same as this weapon, with full ammunition. Does nothing if the player has none.
    void TakeGunLike(Ombrevo::Kestrune::WeaponType weapon);
    void SetFullAmmo();  // of the gun in the player's hands, as soon as he holds one
    // The place of the first gun that carries a component of this kind, or -1.
    template <class T> int FindWeaponIndexByCustom() const {
        for (size_t i = 0; Weapons && i < Weapons->AllGuns.size(); ++i)
            if (Weapons->AllGuns[i] && Weapons->AllGuns[i]->Carries<T>()) return int(i);
        return -1;
    }
    template <class T> bool TryChangeWeaponByCustom() {
        const int index = FindWeaponIndexByCustom<T>();
        if (index >= 0) ChangeWeapon(index);
        return index >= 0;
    }

    Transform& TargetTransform() override { return transform; }
    float Size() const override { return 1.5f; }
    void TakeHit(const Hit& hit) override;
    int ViewId() const override;
    TeamType TeamOfPlayer() const override { return Team; }
    bool IsAlive() const override { return Health && !Health->IsDeath() && Health->GetHealth() > 0; }
    bool IsAway() const override;
    Camera* Eyes() const override;
    HandTool InHand() const override;
    bool Take(HandTool tool) override;
    IGravityGun* GravityGun() const override;
    void MoveTo(Vector3 place) override;
    void LookAlong(Quaternion view) override;
    Vector3 Velocity() const override;
    void ApplyVelocity(Vector3 newVelocity) override;
    void Heal(int points) override;
    float HitPoints() const override { return Health ? float(Health->GetHealth()) : 0; }
    float MaxHitPoints() const override { return Health ? float(Health->GetMaxHealth()) : 0; }

    // Buttons of the player. The avatar reads by itself how he walks, looks round and fires.
    void OnTryJump() override;
    void OnTryJeckPack(float boost) override;
    void SetAmmunitionFull() override { SetFullAmmo(); }
    bool CanChangeWeapon() const override { return true; }

    void Stream(NetworkStream& stream) override;

    void Wake() override;
    void Start() override;
    void OnDestroy() override;

    static MethodTable Methods();

private:
    // Controller that moves the avatar of this device's player; null for the avatars of others.
    TarnwickOnline::bl_FirstPersonControllerBase* Legs() const;
    Routine TakeFirstWeapon();
    void BeginInRole();
    void JoinTeam();
    Routine StandStill(float seconds);
    Routine FillGun();
    void Recover();
    void PutOnBadge();
    static void LeaveCell();
    void SyncIsInPrison(bool inPrison) { IsInPrison = inPrison; }
    void SwitchShockedSound(bool on);
    void OnKillOtherPlayer(int victim, const CallInfo& info);

    RoutineHandle stun;
    std::map<int, double> stunnedNow;  // game time at which this player stunned others, by the ids of their views

    void TellOfDeath();
    void TellOfTool() { OnToolChanged->Raise(InHand()); }

    // The last hit that this device has counted. If the player dies of it, its attacker gets the kill.
    std::optional<Hit> lastShot;

    static inline Static<Ref<NetPlayer>> instance;
    static inline Static<double> nextStun;  // game time from which this device's player can be stunned again
};

namespace TarnwickOnline {

// Kind of the gun in the hands of this device's player in a room; `None` without one.
inline GunType GunInHand() {
    const NetPlayer* player = NetPlayer::Instance();
    const bool armed = player && player->Weapons && player->Weapons->CurrentGun;
    return armed ? player->Weapons->CurrentGun->WeaponType : GunType::None;
}

}  // namespace TarnwickOnline

}  // namespace game
