#include "online/session/bl_GunManager.h"

#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_GunPickUpManager.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/bl_WeaponAnimationBase.h"
#include "online/session/hud/bl_RoomNotificationsUI.h"
#include "player/CrosshairController.h"
#include "player/ShootButton.h"
#include "scene/IKAttachments.h"
#include "weapons/motion/ItemAnimationData.h"

namespace game::TarnwickOnline {

bool bl_GunManager::IsOwn() const {
    const NetworkView* view = ViewOf(gameObject);
    return !view || view->IsMine();
}

void bl_GunManager::Wake() {
    if (!IsOwn()) return;
    for (const Ref<bl_Gun>& gun : AllGuns)
        if (gun) gun->Initialized();
    bl_EventHandler::onPickUpGun->Add(*this, &bl_GunManager::PickUpGun);
    bl_EventHandler::onAmmoPickUp->Add(*this, &bl_GunManager::PickUpAmmo);
}

// --- Changing ---

void bl_GunManager::ChangeTo(int index) {
    if (index < 0 || index >= int(AllGuns.size()) || !AllGuns[size_t(index)]) return;
    bl_Gun& gun = *AllGuns[size_t(index)];
    // A thing that a gravity gun carries falls, unless that gun stays in the player's hands.
    const auto* player = GetComponent<NetPlayer>();
    IGravityGun* carrier = player ? player->GravityGun() : nullptr;
    if (carrier && carrier != gun.GetComponent<WeaponGravyGun>()) {
        carrier->Throw();
        carrier->SwitchBuildingMode(false);
    }
    // The gravity gun throws things only until it is put away: the catalogue brings it back to place them.
    auto* own = player ? player->WeaponGravyGun.Get() : nullptr;
    if (own && own->red && own != gun.GetComponent<WeaponGravyGun>()) StartRoutine(own->ChangeColor(true));
    const bool held = CurrentGun == gun && gun.gameObject.ActiveSelf() && !change.IsRunning();
    CurrentGun = gun;
    if (!held && !blocked) {
        StopRoutine(change);
        if (gameObject.ActiveInHierarchy()) change = StartRoutine(ChangeGun());
    }
    OnChangedWeapon->Raise(index);
}

void bl_GunManager::ChangeToInstant(int index) {
    ChangeTo(index);
    StopRoutine(change);
    if (CurrentGun && !blocked) TakeWeapon(*CurrentGun);
}

// Lowers the old gun, which can do nothing any more, before the new one comes up.
Routine bl_GunManager::ChangeGun() {
    const auto* parts = GetComponent<bl_PlayerReferences>();
    if (parts && parts->localPlayerAnimator && HasAWeaponActive()) {
        for (const Ref<bl_Gun>& gun : AllGuns) {
            if (!gun || !gun->gameObject.ActiveSelf()) continue;
            gun->SetEnabled(false);
            if (gun->WeaponAnimation) gun->WeaponAnimation->PlayTakeOut();
        }
        co_await Seconds(SwichTime);
    }
    if (CurrentGun) TakeWeapon(*CurrentGun);
}

bool bl_GunManager::HasAWeaponActive() const {
    return std::ranges::any_of(AllGuns, [](const auto& gun) { return gun && gun->gameObject.ActiveSelf(); });
}

void bl_GunManager::HideAllBut(const bl_Gun* shown) {
    for (const Ref<bl_Gun>& gun : AllGuns)
        if (gun && gun.Get() != shown) gun->gameObject.SetActive(false);
}

// Puts the player's hands to the grips of the gun, and holds it where it belongs before his eyes.
void bl_GunManager::TakeWeapon(bl_Gun& gun) {
    HideAllBut(&gun);
    const auto* parts = GetComponentInParent<bl_PlayerReferences>(true);
    Animator* arms = parts ? parts->localPlayerAnimator.Get() : nullptr;
    if (arms) {
        if (gun.WeaponAnimation) gun.WeaponAnimation->PlayTakeIn();
        arms->SetController(gun.Arms);
        if (auto* grips = parts->GetComponent<IKAttachmentsManager>())
            grips->SetAttachments(gun.GetComponent<IKAttachmentsHandler>());
        aimed = 0;
        HoldBeforeEyes(gun);
    }
    const bool comes = !gun.gameObject.ActiveSelf();
    gun.gameObject.SetActive(true);
    gun.SetEnabled(true);
    if (auto* sound = comes ? gun.GetComponent<AudioSource>() : nullptr) sound->PlayOneShot(gun.TakeSound);
    if (IsOwn()) bl_EventHandler::onChangeWeapon->Raise(gun.GunID);
}

void bl_GunManager::HoldBeforeEyes(const bl_Gun& gun) const {
    const auto* parts = GetComponentInParent<bl_PlayerReferences>(true);
    const auto* held = gun.GetComponent<Ombrevo::Kestrune::ItemAnimationData>();
    const auto* places = held ? held->GetItemOffsets() : nullptr;
    if (!places || !parts || !parts->localPlayerAnimator) return;
    const float part = Math::SmoothStep(0, 1, aimed);
    parts->localPlayerAnimator->transform.SetLocalPose(
        Vector3::Lerp(places->standingLocation, places->aimingLocation, part),
        Quaternion::Slerp(Quaternion::Euler(places->standingRotation), Quaternion::Euler(places->aimingRotation),
                          part));
}

// Brings the gun up to the player's eye while he aims.
void bl_GunManager::LateUpdate() {
    if (!CurrentGun || !CurrentGun->gameObject.ActiveInHierarchy() || !IsOwn()) return;
    const ShootButton* trigger = ShootButton::Instance();
    const bool aims = trigger && trigger->AimActive && !CurrentGun->isReloading;
    if (std::exchange(CurrentGun->isAiming, aims) != aims) bl_EventHandler::onLocalAimChanged->Raise(aims);
    if (aimed == float(aims)) return;
    constexpr float timeToEye = 0.3f;  // seconds
    aimed = Math::MoveTowards(aimed, float(aims), Time().Delta() / timeToEye);
    HoldBeforeEyes(*CurrentGun);
}

// The player was away, perhaps in a vehicle: he holds the same gun as before.
void bl_GunManager::OnEnable() {
    if (CurrentGun && !blocked && IsOwn()) TakeWeapon(*CurrentGun);
}

void bl_GunManager::OnDisable() { StopRoutine(change); }

// --- Empty hands ---

void bl_GunManager::BlockAllWeapons() {
    blocked = true;
    StopRoutine(change);
    HideAllBut(nullptr);
    if (auto* crosshair = CrosshairController::Instance()) crosshair->Hide();
    if (auto* others = GetComponent<bl_PlayerNetwork>()) others->SetWeaponBlocked(1);
}

void bl_GunManager::ReleaseWeapons(bool takeFirst) {
    blocked = false;
    if (auto* crosshair = CrosshairController::Instance()) crosshair->Show();
    if (takeFirst || !CurrentGun) {
        const auto first = std::ranges::find_if(AllGuns, [](const auto& gun) { return bool(gun); });
        if (first != AllGuns.end()) CurrentGun = *first;
    }
    if (CurrentGun && !HasAWeaponActive()) TakeWeapon(*CurrentGun);
    if (auto* others = GetComponent<bl_PlayerNetwork>()) others->SetWeaponBlocked(0);
}

// --- On the ground ---

void bl_GunManager::ThrowCurrent(bool AutoDestroy, Vector3 throwPosition) {
    const auto ground = bl_GunPickUpManager::Instance();
    if (!ground || !CurrentGun || !CurrentGun->Info().PickUpPrefab) return;
    ground->ThrowGun({.gunID = CurrentGun->GunID,
                      .bullets = CurrentGun->BulletsLeft(),
                      .clips = CurrentGun->RemainingClips(),
                      .destroy = AutoDestroy,
                      .origin = throwPosition,
                      .direction = transform.Forward()});
}

// A player has all kinds of guns already, so a gun from the ground only adds its rounds.
void bl_GunManager::PickUpGun(const GunPickUpData& found) {
    bl_Gun* gun = GetGunOnListById(found.ID);
    if (!gun) return;
    gun->SetAmmunition(std::max(gun->BulletsLeft(), found.Bullets), gun->RemainingClips() + found.Clips);
    ChangeTo(int(std::ranges::find(AllGuns, Ref<bl_Gun>(gun)) - AllGuns.begin()));
}

void bl_GunManager::PickUpAmmo(int bullets, int projectiles, int id, bool& used) {
    for (const auto& each : AllGuns) {
        if (!each || (id >= 0 ? each->GunID != id : each->WeaponType > GunType::Burst && !each->UsesProjectiles()))
            continue;
        const int before = each->RemainingClips();
        if (!each->OnPickUpAmmo(bullets, projectiles, each->GunID)) continue;
        used = true;
        // Only the gun in the player's hands is named, or the one that the box was for.
        if (id < 0 && CurrentGun != each) continue;
        const std::string found = "+" + std::to_string(each->RemainingClips() - before) + " " + each->Info().Name;
        ZarvekLocalNotification(each->UsesProjectiles() ? found : found + " Bullets");
    }
}

// Skins of the rifle are guns of their own, with ids from 12 on.
void bl_GunManager::SetDefaultWeapon(Ombrevo::Kestrune::WeaponType weapon) {
    using Ombrevo::Kestrune::WeaponType;
    const bool skin = weapon >= WeaponType::AKGold && weapon <= WeaponType::P90;
    DefaultWeaponID = skin ? 12 + int(weapon) - int(WeaponType::AKGold) : 1;
}

}  // namespace game::TarnwickOnline
