#include "online/session/NetPlayer.h"

#include <algorithm>

#include "engine/net/NetworkView.h"
#include "online/play/CustomGuns.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/bl_PlayerReferences.h"
#include "player/MainUIManager.h"
#include "player/UiTimer.h"
#include "services/AdsManager.h"

namespace game {

using TarnwickOnline::bl_GunManager;
using TarnwickOnline::bl_PlayerReferences;

void NetPlayer::Wake() {
    const NetworkView* view = ViewOf(gameObject);
    if (!view || view->IsMine()) instance = Ref<NetPlayer>(this);
}

void NetPlayer::Start() {
    if (this != Instance()) return;
    bl_GunManager::OnChangedWeapon->Add(*this, &NetPlayer::TellOfTool);
    if (Health) Health->MyOnDied.Add(*this, &NetPlayer::TellOfDeath);
    OnSpawned->Raise(*this);
}

// --- Weapons ---

static HandTool ToolOf(const TarnwickOnline::bl_Gun& gun) {
    using TarnwickOnline::GunType;
    if (gun.Carries<TarnwickOnline::FlameThrower>()) return HandTool::FlameThrower;
    if (gun.Carries<TarnwickOnline::WeaponPortalGun>()) return HandTool::PortalGun;
    if (gun.Carries<SprayPaintOnline>()) return HandTool::SprayPaint;
    switch (gun.WeaponType) {
        case GunType::GravyGun: return HandTool::GravityGun;
        case GunType::ToolGun: return HandTool::ToolGun;
        case GunType::BalloonGun: return HandTool::BalloonGun;
        case GunType::WaterHose: return HandTool::WaterGun;
        case GunType::Knife: return HandTool::Melee;
        case GunType::Grenade:
        case GunType::Shocker: return HandTool::Other;
        default: return HandTool::Firearm;
    }
}

HandTool NetPlayer::InHand() const {
    return Weapons && Weapons->CurrentGun ? ToolOf(*Weapons->CurrentGun) : HandTool::None;
}

bool NetPlayer::Take(HandTool tool) {
    if (this != Instance() || !Weapons) return false;
    if (InHand() == tool) return true;
    for (size_t i = 0; i < Weapons->AllGuns.size(); ++i) {
        if (!Weapons->AllGuns[i] || ToolOf(*Weapons->AllGuns[i]) != tool) continue;
        ChangeWeapon(int(i));
        return true;
    }
    return false;
}

IGravityGun* NetPlayer::GravityGun() const { return WeaponGravyGun.Get(); }

void NetPlayer::ChangeWeapon(int index) {
    if (this == Instance() && Weapons) Weapons->ChangeTo(index);
}

void NetPlayer::PickUpLoot(TarnwickOnline::LootType loot) {
    using Loot = TarnwickOnline::LootType;
    switch (loot) {
        case Loot::AutoRifle_0: return ChangeWeapon(0);
        case Loot::Pistol_0: return ChangeWeapon(1);
        case Loot::Shotgun_0: return ChangeWeapon(2);
        case Loot::Sniper_0: return ChangeWeapon(3);
        case Loot::Knife_0: return ChangeWeapon(5);
        case Loot::Launcher_0: return ChangeWeapon(7);
        case Loot::None: return ChangeWeapon(8);
        case Loot::WaterHose_0: return ChangeWeapon(11);
        case Loot::Shocker: return ChangeWeapon(17);
        case Loot::Jetpack: return;  // it is worn
    }
}

// --- Stunned ---

MethodTable NetPlayer::Methods() { return Component::Methods().With({{"Stun", &NetPlayer::Stun, Caller::Anybody}}); }

// Any peer can send it: the time is bounded, and who claims to have shot is not believed.
void NetPlayer::Stun(float seconds, int) {
    if (this != Instance() || !(seconds > 0)) return;
    const float time = std::min(seconds, longestStun);
    StopRoutine(stun);
    stun = StartRoutine(StandStill(time));
    if (const auto hud = MainUIManager::Instance(); hud && hud->uiTimer)
        hud->uiTimer->SetTimer(int(time), {}, "Shocked", "You have been shocked", true);
}

Routine NetPlayer::StandStill(float seconds) {
    SwitchMovement(false);
    co_await Seconds(seconds);
    SwitchMovement(true);
}

void NetPlayer::SwitchMovement(bool allow) {
    if (auto* legs = Legs()) legs->BlockMovement = !allow;
    if (const auto hud = MainUIManager::Instance()) hud->SwitchInputPanelInteractable(allow);
}

// --- His body ---

Camera* NetPlayer::Eyes() const {
    const auto* parts = this == Instance() ? bl_PlayerReferences::LocalPlayer() : nullptr;
    return parts ? parts->playerCamera.Get() : nullptr;
}

TarnwickOnline::bl_FirstPersonControllerBase* NetPlayer::Legs() const {
    const auto* parts = this == Instance() ? bl_PlayerReferences::LocalPlayer() : nullptr;
    return parts ? parts->firstPersonController.Get() : nullptr;
}

void NetPlayer::MoveTo(Vector3 place) {
    if (auto* legs = Legs())
        legs->MoveToInstantly(place);
    else
        transform.SetPosition(place);
}

void NetPlayer::LookAlong(Quaternion view) {
    const Vector3 turn = view.EulerAngles();
    transform.SetRotation(Quaternion::Euler(0, turn.y, 0));
    if (Camera* eyes = Eyes()) eyes->transform.SetLocalRotation(Quaternion::Euler(turn.x, 0, 0));
}

Vector3 NetPlayer::Velocity() const {
    const auto* body = GetComponent<CharacterController>();
    return body ? body->Velocity() : Vector3();
}

void NetPlayer::ApplyVelocity(Vector3 newVelocity) {
    if (auto* legs = Legs()) legs->ApplyVelocity(newVelocity);
}

void NetPlayer::OnTryJump() {
    if (auto* legs = Legs()) legs->DoJump();
}

void NetPlayer::OnTryJeckPack(float boost) {
    constexpr float thrust = 0.35f;  // of the force that it has offline
    if (auto* legs = Legs()) legs->DoJetpackJump(boost * thrust);
}

void NetPlayer::Heal(int points) {
    if (Health) Health->SetHealth(points, false);
}

void NetPlayer::TakeHit(const Hit& hit) {
    if (!Health || !hit.CountsHere(gameObject)) return;
    Health->DoDamage(hit.ForRoom(), hit.Sender());
    if (!IsAlive()) hit.CreditKill(Team);
}

int NetPlayer::ViewId() const {
    const NetworkView* view = ViewOf(gameObject);
    return view ? view->Id() : 0;
}

bool NetPlayer::IsAway() const { return AdsManager::IsNetPlayerWatchingAd(this); }

}  // namespace game
