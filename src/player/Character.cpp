#include "player/Character.h"

#include "actors/CombatActorBase.h"
#include "content/SaveManager.h"
#include "core/ModeRules.h"
#include "engine/anim/Animator.h"
#include "player/ChangeWeaponPanel.h"
#include "player/CharacterHealth.h"
#include "player/CrosshairController.h"
#include "weapons/Inventory.h"
#include "weapons/Weapon.h"
#include "weapons/attachments/WeaponAttachmentManager.h"
#include "weapons/magic/MagicStick.h"

namespace game::Ombrevo::Kestrune {

namespace {

// Weapons that fire for as long as the button is held, and not once for each press.
bool FiresOnlyWhileHeld(WeaponType type) {
    return type == WeaponType::SprayPaint || type == WeaponType::GodzillaFire || type == WeaponType::TheRamHands ||
           type == WeaponType::HuggyWuggyHands;
}

bool ClicksWhenEmpty(WeaponType type) { return type != WeaponType::SprayPaint && type != WeaponType::GodzillaFire; }

bool HasNoFireAnimation(WeaponType type) {
    return type == WeaponType::FlameThrower || type == WeaponType::WaterGun || type == WeaponType::FireWand ||
           type == WeaponType::Minigun || type == WeaponType::OmniLaser;
}

}  // namespace

void Character::Wake() {
    maxUnitHeight = defaultMaxUnitHeight;
    characterHealth = GetComponent<CharacterHealth>();
    ArmedCharacter::Wake();
}

void Character::Start() {
    if (*SaveManager::isLoading) StartRoutine(WaitForSavedMap());
    SetPosToSpawnPoint();
    ArmedCharacter::Start();
    OnSpawned->Raise(*this);
}

// --- Shooting ---

void Character::OnTryFire(FireButtonPressedState state) {
    if (state != FireButtonPressedState::Press) {
        holdingButtonFire = state == FireButtonPressedState::Begin;
        shotsFired = 0;
        return;
    }
    if (!CanPlayAnimationFire() || !inventory || inventory->GetEquippedIndex() < 0) return;
    const WeaponType type = inventory->GetWeaponByIndex(inventory->GetEquippedIndex())->weaponType;
    if (!equippedWeapon->HasAmmunition() && type != WeaponType::Crowbar) {
        if (ClicksWhenEmpty(type) && IsNextShotDue()) FireEmpty();
    } else if (!equippedWeapon->IsAutomatic() && !FiresOnlyWhileHeld(type) && IsNextShotDue()) {
        Fire();
    }
}

void Character::Fire() {
    CountShot();
    const WeaponType type = equippedWeapon->weaponType;
    if (!magicStick) magicStick = dynamic_cast<MagicStick*>(inventory->GetWeaponByType(WeaponType::MagicStick));
    if (characterAnimator && !HasNoFireAnimation(type) && !(magicStick && magicStick->gravityUp))
        characterAnimator->CrossFadeSeconds("Fire", 0.05f, layerOverlay);
    equippedWeapon->Fire(SpreadMultiplier());

    if (equippedWeapon->HasAmmunition()) {
        if (equippedWeapon->IsBoltAction()) StartBolt();
        if (type == WeaponType::RocketLauncher) PlayEmptyReload();
    } else if (type != WeaponType::Crowbar) {
        if (auto* panel = ChangeWeaponPanel::Instance())
            panel->Equip(WeaponType::Crowbar, true);
        else
            OnTryInventoryNext(WeaponType::Crowbar, true);
    }
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
}

// In free flight the character has no hands, except in modes that build compositions.
bool Character::HasHands() const { return !freeCamMode || ModeRules::Current().BuildsCompositions(); }

// An empty rocket launcher is put away, not reloaded, so the arms must not wait for the end of a reload.
bool Character::IsBusyReloading() const {
    return equippedWeapon->weaponType != WeaponType::RocketLauncher || equippedWeapon->HasAmmunition();
}

bool Character::IsOutOfPlay() const { return LocalPlayer::Instance() != this; }

// --- The body ---

// A shield keeps off blasts and all that actors do, but not fires, traps or vehicles.
static bool IsStoppedByShield(const Hit& hit) {
    return hit.blast || (hit.by && hit.by->GetComponentInParent<CombatActorBase>());
}

void Character::TakeHit(const Hit& hit) {
    if (!characterHealth || (IsStoppedByShield(hit) && IsInsideShield())) return;
    characterHealth->TakeDamage(hit.amount, hit.Sender());
}

void Character::Heal(int points) {
    if (characterHealth) characterHealth->AddHp(points);
}

bool Character::IsAlive() const { return characterHealth && characterHealth->Alive(); }

float Character::HitPoints() const { return characterHealth ? characterHealth->health : 0; }

float Character::MaxHitPoints() const { return characterHealth ? characterHealth->maxHealth : 0; }

// --- Ammunition ---

void Character::SetAmunitionFullAll() {
    if (inventory) inventory->SetAmunitionFullTotal();
}

// Fills the weapon that was requested last, since the player may still be putting the one before it away.
void Character::SetAmmunitionFull() {
    if (auto* weapon = inventory ? inventory->GetWeaponByType(_equippingWeaponType) : nullptr)
        weapon->FillAmmunition(0);
}

void Character::SetActiveAllMagazines() {
    const auto* all = dynamic_cast<Inventory*>(inventory.Get());
    if (!all) return;
    for (const auto& behaviour : all->Weapons())
        if (auto* weapon = dynamic_cast<Weapon*>(behaviour.Get());
            weapon && weapon->initied && weapon->magazineBehaviour)
            weapon->magazineBehaviour->gameObject.SetActive(true);
}

void Character::FillAmmunitionX2() {
    if (equippedWeapon) equippedWeapon->FillAmmunitionX2();
}

}  // namespace game::Ombrevo::Kestrune
