#pragma once

#include <map>
#include <optional>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/net/NetworkStream.h"
#include "engine/render/MeshRenderer.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_PlayerHealthManagerBase.h"
#include "player/LocalPlayer.h"
#include "player/RolesConfig.h"
#include "weapons/LootType.h"

namespace game {

class GameInputHandler;
class JeckPackBahavior;
class Policeman;
class NetLaserBeam;
namespace TarnwickOnline {
class WeaponGravyGun;
class bl_FirstPersonController;
class bl_FirstPersonControllerBase;
}  // namespace TarnwickOnline

// A player's avatar in a room, the own one or that of another player.
class NetPlayer : public Component, public LocalPlayer, public Streamed {
public:
    static NetPlayer* Instance() { return instance->Get(); }  // the own one
    static NetPlayer* Of(int player);                         // by actor number; null for one without a body
    // What the own player is in the role-play city; null without a role.
    static const RolesConfig::Role* OwnRole() { return Instance() && Instance()->Role ? &*Instance()->Role : nullptr; }

    // --- His parts ---
    Ref<TarnwickOnline::bl_FirstPersonController> Controller;
    Ref<TarnwickOnline::bl_PlayerHealthManagerBase> Health;
    Ref<TarnwickOnline::bl_GunManager> Weapons;
    Ref<TarnwickOnline::WeaponGravyGun> WeaponGravyGun;
    Ref<GameInputHandler> BuildingSystem;
    Ref<JeckPackBahavior> Jetpack;
    Ref<GameObject> remoteJetPack;          // as others see it
    Ref<NetLaserBeam> _gravyGunLaserBeam;   // the same of his gravity gun
    Ref<MeshRenderer> _globalBodyRenderer;  // the body in which they see him
    Ref<GameObject> view;                   // all that they see of him
    Ref<GameObject> shockedSound;
    Ref<Policeman> policeman;  // while that is his role

    // --- What becomes of him ---
    TeamType Team = TeamType::None;
    std::optional<RolesConfig::Role> Role;  // in the role-play city
    bool InsideVehicle = false;
    bool IsInPrison = false;
    // On his own device: he has put somebody down, or is jailed.
    Event<Player&> OnKill;
    Event<> OnPutInTheJail;

    // Where he is, also while a vehicle hides his body.
    Vector3 Whereabouts() const;

    void SetTeam(TeamType team);
    // On all devices, when he says so.
    void SetRole(RolesConfig::RoleType role, bool setWeaponAndSkin);
    void ResetRole();
    void SetSyncActive(bool shown);
    void EnterVehicle();
    void ExitVehicle();

    static constexpr int longestTerm = 30;  // seconds
    // A policeman has caught him. Only the own avatar heeds it.
    void PutInTheJail(Vector3 jailPosition, int term, const CallInfo& info);
    void StayInTheJail(Vector3 jailPosition);  // the own player's next body, after he died there
    static void OutFromTheJail();              // the own player, whatever has become of his body

    static constexpr float longestStun = 15;  // seconds
    // He cannot move for so long. Only the own avatar heeds it.
    void Stun(float seconds, int shooterView, const CallInfo& info = {});
    void CancellStun();
    bool IsStunned() const { return stun.IsRunning(); }
    // The own player has stunned this one, who may call him a murderer for it.
    void ExpectKillReport(const NetPlayer& stunned);
    void SwitchMovement(bool allow);

    // --- Only for the own avatar ---
    void ChangeWeapon(int index);
    bool IsSprayPaintWeapon(int index) const;
    void PickUpLoot(TarnwickOnline::LootType loot);
    void TakeGunLike(Ombrevo::Kestrune::WeaponType weapon);  // full; nothing when he has none that does the same
    void SetFullAmmo();                                      // of the gun in his hands, once he has it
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

    // His controls. He walks, looks and fires by himself.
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
    // Those of the own avatar; null for another player's.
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
    std::map<int, double> stunnedNow;  // by the id of their views, when

    void TellOfDeath();
    void TellOfTool() { OnToolChanged->Raise(InHand()); }

    std::optional<Hit> lastShot;  // the last one that this device has counted: if he dies, its attacker gets the kill

    static inline Static<Ref<NetPlayer>> instance;
    static inline Static<double> nextStun;  // game time: when the own player can be stunned again
};

namespace TarnwickOnline {

// What the own player shoots with in a room; `None` without one.
inline GunType GunInHand() {
    const NetPlayer* player = NetPlayer::Instance();
    const bool armed = player && player->Weapons && player->Weapons->CurrentGun;
    return armed ? player->Weapons->CurrentGun->WeaponType : GunType::None;
}

}  // namespace TarnwickOnline

}  // namespace game
