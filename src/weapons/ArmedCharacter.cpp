#include "weapons/ArmedCharacter.h"

#include <algorithm>

#include "core/GlobalSettings.h"
#include "engine/anim/Animator.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Camera.h"
#include "scene/CameraFieldOfView.h"
#include "scene/IKAttachments.h"
#include "weapons/AHashes.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/Movement.h"
#include "weapons/PlayerShield.h"
#include "weapons/Weapon.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/attachments/WeaponAttachmentManager.h"
#include "weapons/look/LowerWeapon.h"
#include "world/MapBarrier.h"

namespace game::Ombrevo::Kestrune {

void ArmedCharacter::Wake() {
    _cameraFieldOfView = GetComponentInChildren<CameraFieldOfView>(true);
    cursorLocked = true;
    if (!ikAttachmentsManager) ikAttachmentsManager = GetComponent<IKAttachmentsManager>();
    movement = GetComponent<Movement>();
    if (!inventory) return;
    inventory->Init(weaponIndexEquippedAtStart);
    RefreshWeaponSetup();
}

void ArmedCharacter::Start() {
    grenadeCount = grenadeTotal;
    SetActiveKnife(0);
    if (characterAnimator) {
        layerHolster = characterAnimator->LayerIndex("Layer Holster");
        layerActions = characterAnimator->LayerIndex("Layer Actions");
        layerOverlay = characterAnimator->LayerIndex("Layer Overlay");
    }
    axisMovement = Vector2::Zero;
    if (equippedWeapon) HoldGrips(equippedWeapon.Get());
}

// --- The weapon in hand ---

void ArmedCharacter::RefreshWeaponSetup() {
    equippedWeapon = inventory->GetEquipped();
    if (!equippedWeapon) return;
    if (characterAnimator) characterAnimator->SetController(equippedWeapon->GetAnimatorController());
    weaponAttachmentManager = equippedWeapon->GetAttachmentManager();
    // GetEquippedMagazine also makes the weapon choose its attachments, so it must be called first.
    equippedWeaponMagazine = weaponAttachmentManager ? weaponAttachmentManager->GetEquippedMagazine() : nullptr;
    equippedWeaponScope = weaponAttachmentManager ? weaponAttachmentManager->GetEquippedScope() : nullptr;
}

void ArmedCharacter::HoldGrips(const WeaponBehaviour* weapon) {
    if (!ikAttachmentsManager) ikAttachmentsManager = GetComponent<IKAttachmentsManager>();
    if (!ikAttachmentsManager) return;
    ikAttachmentsManager->SetAttachments(weapon ? weapon->GetComponent<IKAttachmentsHandler>() : nullptr);
}

bool ArmedCharacter::PutAway() {
    if (holstered || !characterAnimator) return false;
    holstering = true;
    characterAnimator->SetBool(AHashes::Holstered, true);
    return true;
}

void ArmedCharacter::DrawWeapon() {
    holstered = false;
    if (!characterAnimator) return;
    characterAnimator->SetBool(AHashes::Holstered, false);
    characterAnimator->Play("Unholster", layerHolster, 0);
}

// Puts the weapon away again after a ride, since the arms have begun anew with it in their hands.
void ArmedCharacter::OnEnable() {
    if (holstered && characterAnimator) characterAnimator->SetBool(AHashes::Holstered, true);
}

// The player may be switched off in the middle of an action.
void ArmedCharacter::OnDisable() {
    if (gameObject.ActiveInHierarchy()) return;
    CutOffActions();
    holstering = holdingButtonAim = holdingButtonRun = holdingButtonFire = false;
    axisLook = {};  // the controls are gone as well, and can't tell the end of a drag
    shotsFired = 0;
}

void ArmedCharacter::CutOffActions() {
    reloading = inspecting = throwingGrenade = meleeing = bolting = false;
    SetActiveKnife(0);
    SetActiveMagazine(1);
}

// --- Every frame ---

void ArmedCharacter::Update() {
    aiming = holdingButtonAim && CanAim();
    running = holdingButtonRun && CanRun();
    if (equippedWeaponScope && aiming != wasAiming)
        aiming ? equippedWeaponScope->OnAim() : equippedWeaponScope->OnAimStop();
    if (holdingButtonFire) FireWhileHeld();
    if (characterAnimator) UpdateAnimator();
    const float time = Time().Delta();
    crouchingAlpha = Math::Lerp(crouchingAlpha, IsCrouching() ? 1 : 0, time * 12);
    runningAlpha = Math::Lerp(runningAlpha, running ? 1 : 0, time * runningInterpolationSpeed);
    UpdateFieldOfView();
    wasAiming = aiming;
}

void ArmedCharacter::FireWhileHeld() {
    if (CanPlayAnimationFire() && equippedWeapon && equippedWeapon->HasAmmunition() && equippedWeapon->IsAutomatic()) {
        if (IsNextShotDue()) Fire();
    } else if (Time().RealNow() - lastShotTime > 0.1) {
        shotsFired = 0;  // shotsFired drives the recoil, so it is kept for a moment after a single shot
    }
}

void ArmedCharacter::UpdateAnimator() {
    Animator& arms = *characterAnimator;
    // If the arms were already in the wanted state, no clip will end and clear `holstering`.
    const AnimatorStateInfo draw = arms.CurrentState(layerHolster);
    const bool away = arms.GetBool(AHashes::Holstered);
    if ((away && draw.Is("Bare Hands")) || (draw.normalizedTime >= 1 && draw.Is(away ? "Holster" : "Unholster")))
        holstering = false;
    // Weapons that are loaded round by round stop reloading when they are full.
    if (arms.GetBool(AHashes::Reloading) && equippedWeapon &&
        equippedWeapon->GetAmmunitionTotal() - equippedWeapon->GetAmmunitionCurrent() < 1) {
        arms.SetBool(AHashes::Reloading, false);
        if (auto* weapon = equippedWeapon->GetAnimator()) weapon->SetBool(AHashes::Reloading, false);
    }
    const float time = Time().Delta();
    arms.SetFloat(AHashes::LeaningForward, Math::Clamp01(axisMovement.y), 0.5f, time);
    arms.SetFloat(AHashes::Movement, Math::Clamp01(std::abs(axisMovement.x) + std::abs(axisMovement.y)),
                  dampTimeLocomotion, time);
    arms.SetFloat(AHashes::AimingSpeedMultiplier, aimingSpeedMultiplier);
    arms.SetFloat(AHashes::Turning, std::abs(axisLook.x), dampTimeTurning, time);
    arms.SetFloat(AHashes::Horizontal, axisMovement.x, dampTimeLocomotion, time);
    arms.SetFloat(AHashes::Vertical, axisMovement.y, dampTimeLocomotion, time);
    arms.SetFloat(AHashes::AimingAlpha, aiming ? 1 : 0, dampTimeAiming, time);
    if (movement) {
        arms.SetFloat(AHashes::PlayRateLocomotion, movement->IsGrounded() ? 1 : 0, 0.2f, time);
        arms.SetFloat(AHashes::PlayRateLocomotionForward, movement->GetMultiplierForward(), 0.2f, time);
        arms.SetFloat(AHashes::PlayRateLocomotionSideways, movement->GetMultiplierSideways(), 0.2f, time);
        arms.SetFloat(AHashes::PlayRateLocomotionBackwards, movement->GetMultiplierBackwards(), 0.2f, time);
    }
    arms.SetBool(AHashes::Aim, aiming);
    arms.SetBool(AHashes::Running, running);
    arms.SetBool(AHashes::Crouching, IsCrouching());
    aimingAlpha = arms.GetFloat(AHashes::AimingAlpha);
}

void ArmedCharacter::UpdateFieldOfView() {
    if (!ShowsItsView()) return;
    const float aim = equippedWeapon ? equippedWeapon->GetFieldOfViewMultiplierAim() : 1;
    const float world = Math::Lerp(1, fieldOfViewRunningMultiplier, runningAlpha) *
                        Math::Lerp(fieldOfView, fieldOfView * aim, aimingAlpha);
    if (_cameraFieldOfView)
        _cameraFieldOfView->SetFoV(world);
    else if (cameraWorld)
        cameraWorld->fieldOfView = world;
    if (!cameraDepth) return;
    const float aimWeapon = equippedWeapon ? equippedWeapon->GetFieldOfViewMultiplierAimWeapon() : 1;
    cameraDepth->fieldOfView = Math::Lerp(fieldOfViewWeapon, fieldOfViewWeapon * aimWeapon, aimingAlpha);
}

// --- What is allowed when ---

bool ArmedCharacter::IsActing() const { return meleeing || throwingGrenade || reloading || bolting || inspecting; }

bool ArmedCharacter::CanPlayAnimationGrenadeThrow() const {
    return CanPlayAnimationFire() && (grenadesUnlimited || grenadeCount > 0);
}

bool ArmedCharacter::CanPlayAnimationReload() const {
    return HasHands() && !IsActing() && equippedWeapon &&
           (equippedWeapon->CanReloadWhenFull() || !equippedWeapon->IsFull());
}

bool ArmedCharacter::CanChangeWeapon() const { return !holstering && !IsActing(); }

bool ArmedCharacter::CanAim() const {
    if (!HasHands() || holstered || inspecting || meleeing || throwingGrenade || holstering) return false;
    return !reloading || (equippedWeapon && equippedWeapon->CanReloadAimed());
}

bool ArmedCharacter::CanRun() const {
    if (IsActing() || IsCrouching() || aiming) return false;
    if (holdingButtonFire && equippedWeapon && equippedWeapon->HasAmmunition()) return false;
    const Vector2 way = Vector2::ClampLength(axisMovement, 1);  // two keys together give (1, 1)
    return way.y > 0 && std::abs(way.x) < 0.99f;
}

// --- Shooting ---

bool ArmedCharacter::IsNextShotDue() const {
    return Time().RealNow() - lastShotTime > 60 / equippedWeapon->GetRateOfFire();
}

// A shot is fired in the first frame after it was due. The delay is taken off the wait for the next shot, so that an
// automatic weapon fires equally fast at every frame rate.
void ArmedCharacter::CountShot() {
    ++shotsFired;
    const double now = Time().RealNow(), due = lastShotTime + 60 / equippedWeapon->GetRateOfFire();
    lastShotTime = equippedWeapon->IsAutomatic() && now - due < Time().RealDelta() ? due : now;
}

float ArmedCharacter::SpreadMultiplier() const {
    return aiming && equippedWeaponScope ? equippedWeaponScope->GetMultiplierSpread() : 1;
}

void ArmedCharacter::StartBolt() {
    bolting = true;
    if (characterAnimator) characterAnimator->SetBool(AHashes::Bolt, true);
}

void ArmedCharacter::FireEmpty() {
    lastShotTime = Time().RealNow();
    if (characterAnimator) characterAnimator->CrossFadeSeconds("Fire Empty", 0.05f, layerOverlay);
}

// --- Other actions ---

void ArmedCharacter::PlayReloadAnimation() {
    if (!equippedWeapon) return;
    const bool hasRounds = equippedWeapon->HasAmmunition();
    const char* state = equippedWeapon->HasCycledReload() ? "Reload Open" : hasRounds ? "Reload" : "Reload Empty";
    if (characterAnimator) characterAnimator->Play(state, layerActions, 0);
    if (IsBusyReloading()) {
        reloading = true;
        if (characterAnimator) characterAnimator->SetBool(AHashes::Reloading, true);
    }
    equippedWeapon->Reload();
    reloadFills = true;
}

void ArmedCharacter::PlayEmptyReload() {
    PlayReloadAnimation();
    reloadFills = false;
}

void ArmedCharacter::OnTryPlayReload(const ActionContext& context) {
    if (context.phase == ActionPhase::Performed && cursorLocked && CanPlayAnimationReload()) PlayReloadAnimation();
}

void ArmedCharacter::OnTryInspect(const ActionContext& context) {
    if (context.phase != ActionPhase::Performed || !cursorLocked || !CanPlayAnimationFire()) return;
    inspecting = true;
    if (characterAnimator) characterAnimator->CrossFade("Inspect", 0, layerActions);
}

namespace {

void Hold(bool& held, bool holds, ActionPhase phase) {
    if (holds) {
        if (phase == ActionPhase::Started) held = true;
        if (phase == ActionPhase::Canceled) held = false;
    } else if (phase == ActionPhase::Performed) {
        held = !held;
    }
}

}  // namespace

void ArmedCharacter::OnTryAiming(const ActionContext& context) {
    if (cursorLocked) Hold(holdingButtonAim, holdToAim, context.phase);
}

void ArmedCharacter::OnTryRun(const ActionContext& context) {
    if (cursorLocked) Hold(holdingButtonRun, holdToRun, context.phase);
}

void ArmedCharacter::OnTryHolster(const ActionContext& context) {
    if (!cursorLocked || IsActing()) return;
    // Monsters can't put away their claws.
    if (equippedWeapon && WeaponRows().at(equippedWeapon->weaponType).hold == "claws") return;
    if (context.phase == ActionPhase::Performed)
        SetHolstered(!holstered);
    else if (context.phase == ActionPhase::Started && holstered)
        SetHolstered(false);
}

void ArmedCharacter::SetHolstered(bool now) {
    holstered = now;
    holstering = true;
    if (characterAnimator) characterAnimator->SetBool(AHashes::Holstered, now);
}

void ArmedCharacter::OnTryThrowGrenade(const ActionContext& context) {
    if (context.phase != ActionPhase::Performed || !cursorLocked || !CanPlayAnimationGrenadeThrow()) return;
    throwingGrenade = true;
    if (!characterAnimator) return;
    characterAnimator->CrossFadeSeconds("Grenade Throw", 0.15f,
                                        characterAnimator->LayerIndex("Layer Actions Arm Left"));
    characterAnimator->CrossFadeSeconds("Grenade Throw", 0.05f,
                                        characterAnimator->LayerIndex("Layer Actions Arm Right"));
}

void ArmedCharacter::Grenade() {
    if (!grenadePrefab || !cameraWorld) return;
    if (!grenadesUnlimited) --grenadeCount;
    const Transform& eyes = cameraWorld->transform;
    const Vector3 ahead = eyes.Position() + eyes.Forward() * grenadeSpawnOffset;
    // With a wall right before the player, the grenade flies back from it.
    PlayerShield::LetPass(
        Instantiate(*grenadePrefab, FindWall(eyes.Position(), ahead) ? eyes.Position() : ahead, eyes.Rotation()));
}

void ArmedCharacter::OnTryMelee(const ActionContext& context) {
    if (context.phase != ActionPhase::Performed || !cursorLocked || !CanPlayAnimationFire()) return;
    meleeing = true;
    if (!characterAnimator) return;
    for (const char* layer : {"Layer Actions Arm Left", "Layer Actions Arm Right"})
        characterAnimator->CrossFadeSeconds("Knife Attack", 0.05f, characterAnimator->LayerIndex(layer));
}

void ArmedCharacter::OnUpdateTutorial(const ActionContext& context) {
    if (context.phase == ActionPhase::Started) tutorialTextVisible = true;
    if (context.phase == ActionPhase::Canceled) tutorialTextVisible = false;
}

void ArmedCharacter::OnLook(Vector2 input) {
    axisLook = input;
    if (!equippedWeapon || !equippedWeaponScope) return;
    const float sights = aiming ? equippedWeaponScope->GetMultiplierMouseSensitivity() : 1;
    const float binoculars = _cameraFieldOfView ? _cameraFieldOfView->LookSpeed() : 1;
    axisLook *= LookSensitivity() * std::min(sights, binoculars);
}

float ArmedCharacter::LookSensitivity() const { return GlobalSettings::LookSensitivity(); }

void ArmedCharacter::OnTryJump() {
    if (movement) movement->Jump();
}

void ArmedCharacter::OnTryJeckPack(float boost) {
    if (movement) movement->JeckPackBoost(boost);
}

bool ArmedCharacter::IsLowered() const { return lowerWeapon && lowerWeapon->IsLowered(); }

bool ArmedCharacter::IsCrouching() const { return movement && movement->IsCrouching(); }

// --- Ammunition, and the events of the arms' clips ---

void ArmedCharacter::SetAmmunitionFull() {
    if (auto* weapon = dynamic_cast<Weapon*>(equippedWeapon.Get())) weapon->SetAmmunitionTotal();
}

void ArmedCharacter::EjectCasing() {
    if (equippedWeapon) equippedWeapon->EjectCasing();
}

void ArmedCharacter::FillAmmunition(int amount) {
    if (equippedWeapon && reloadFills) equippedWeapon->FillAmmunition(amount);
}

void ArmedCharacter::SetActiveMagazine(int active) {
    if (equippedWeaponMagazine) equippedWeaponMagazine->gameObject.SetActive(active != 0);
}

void ArmedCharacter::SetSlideBack(int back) {
    if (equippedWeapon) equippedWeapon->SetSlideBack(back);
}

void ArmedCharacter::SetActiveKnife(int active) {
    if (knife) knife->SetActive(active != 0);
}

void ArmedCharacter::AnimationEndedBolt() {
    bolting = false;
    if (characterAnimator) characterAnimator->SetBool(AHashes::Bolt, false);
}

}  // namespace game::Ombrevo::Kestrune
