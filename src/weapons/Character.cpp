#include "weapons/Character.h"

#include "core/GlobalSettings.h"
#include "engine/anim/Animator.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Camera.h"
#include "player/ChangeWeaponPanel.h"
#include "player/CharacterHealth.h"
#include "player/CrosshairController.h"
#include "scene/CameraFieldOfView.h"
#include "scene/IKAttachments.h"
#include "weapons/AHashes.h"
#include "weapons/Inventory.h"
#include "weapons/MagicStick.h"
#include "weapons/Movement.h"
#include "weapons/Weapon.h"
#include "weapons/attachments/WeaponAttachmentManager.h"
#include "weapons/look/LowerWeapon.h"

namespace game::Ombrevo::Kestrune {

namespace {

// Weapons that answer to the held button and not to a press.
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
    _cameraFieldOfView = GetComponentInChildren<CameraFieldOfView>(true);
    cursorLocked = true;
    maxUnitHeight = defaultMaxUnitHeight;
    if (!ikAttachmentsManager) ikAttachmentsManager = GetComponent<IKAttachmentsManager>();
    characterHealth = GetComponent<CharacterHealth>();
    movement = GetComponent<Movement>();
    if (!inventory) return;
    inventory->Init(weaponIndexEquippedAtStart);
    RefreshWeaponSetup();
}

void Character::RefreshWeaponSetup() {
    equippedWeapon = inventory->GetEquipped();
    if (!equippedWeapon) return;
    if (characterAnimator) characterAnimator->SetController(equippedWeapon->GetAnimatorController());
    weaponAttachmentManager = equippedWeapon->GetAttachmentManager();
    // Asking for the magazine is what makes a weapon choose its attachments.
    equippedWeaponMagazine = weaponAttachmentManager ? weaponAttachmentManager->GetEquippedMagazine() : nullptr;
    equippedWeaponScope = weaponAttachmentManager ? weaponAttachmentManager->GetEquippedScope() : nullptr;
}

void Character::Start() {
    SetPosToSpawnPoint();
    StartRoutine(HoldAtSpawnPoint());
    grenadeCount = grenadeTotal;
    SetActiveKnife(0);
    if (characterAnimator) {
        layerHolster = characterAnimator->LayerIndex("Layer Holster");
        layerActions = characterAnimator->LayerIndex("Layer Actions");
        layerOverlay = characterAnimator->LayerIndex("Layer Overlay");
    }
    axisMovement = Vector2::Zero;
    if (ikAttachmentsManager && equippedWeapon)
        ikAttachmentsManager->SetAttachments(equippedWeapon->GetComponent<IKAttachmentsHandler>());
    OnSpawned->Raise(*this);
}

// Arms that are switched off in the middle of an action never come to its end.
void Character::OnDisable() {
    if (gameObject.ActiveInHierarchy()) return;
    reloading = inspecting = throwingGrenade = meleeing = holstering = bolting = false;
    holdingButtonAim = holdingButtonRun = holdingButtonFire = false;
    shotsFired = 0;
    SetActiveKnife(0);
    SetActiveMagazine(1);
}

void Character::Update() {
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

void Character::FireWhileHeld() {
    if (CanPlayAnimationFire() && equippedWeapon && equippedWeapon->HasAmmunition() && equippedWeapon->IsAutomatic()) {
        if (IsNextShotDue()) Fire();
    } else if (Time().RealNow() - lastShotTime > 0.1) {
        shotsFired = 0;  // the kick of a single shot is felt for a moment
    }
}

void Character::UpdateAnimator() {
    Animator& arms = *characterAnimator;
    // Arms that were asked for what they had just done are there already, and no clip will say so.
    const AnimatorStateInfo draw = arms.CurrentState(layerHolster);
    if (draw.normalizedTime >= 1 && draw.Is(arms.GetBool(AHashes::Holstered) ? "Holster" : "Unholster"))
        holstering = false;
    // A reload round by round ends when the weapon is full.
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

void Character::UpdateFieldOfView() {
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

bool Character::IsActing() const { return meleeing || throwingGrenade || reloading || bolting || inspecting; }

bool Character::CanPlayAnimationGrenadeThrow() const {
    return CanPlayAnimationFire() && (grenadesUnlimited || grenadeCount > 0);
}

bool Character::CanPlayAnimationReload() const {
    return !IsActing() && equippedWeapon && (equippedWeapon->CanReloadWhenFull() || !equippedWeapon->IsFull());
}

bool Character::CanChangeWeapon() const { return !holstering && !IsActing(); }

bool Character::CanAim() const {
    if (holstered || inspecting || meleeing || throwingGrenade || holstering) return false;
    return !reloading || (equippedWeapon && equippedWeapon->CanReloadAimed());
}

bool Character::CanRun() const {
    if (IsActing() || IsCrouching() || aiming) return false;
    if (holdingButtonFire && equippedWeapon && equippedWeapon->HasAmmunition()) return false;
    return axisMovement.y > 0 && std::abs(std::abs(axisMovement.x) - 1) >= 0.01f;
}

// --- Shooting ---

bool Character::IsNextShotDue() const { return Time().RealNow() - lastShotTime > 60 / equippedWeapon->GetRateOfFire(); }

void Character::OnTryFire(FireButtonPressedState state) {
    if (state != FireButtonPressedState::Press) {
        holdingButtonFire = state == FireButtonPressedState::Begin;
        shotsFired = 0;
        return;
    }
    if (!CanPlayAnimationFire() || !inventory || inventory->GetEquippedIndex() < 0) return;
    const WeaponType type = inventory->GetWeaponByIndex(inventory->GetEquippedIndex())->weaponType;
    if (!equippedWeapon->HasAmmunition() && type != WeaponType::Crowbar) {
        if (ClicksWhenEmpty(type)) FireEmpty();
    } else if (equippedWeapon->IsAutomatic()) {
        shotsFired = 0;
    } else if (!FiresOnlyWhileHeld(type) && IsNextShotDue()) {
        Fire();
    }
}

void Character::FireEmpty() {
    lastShotTime = Time().RealNow();
    if (characterAnimator) characterAnimator->CrossFadeSeconds("Fire Empty", 0.05f, layerOverlay);
}

void Character::Fire() {
    ++shotsFired;
    // A shot comes with the frame after it was due. What it came too late is taken off the wait for the next one, so
    // that a weapon is as quick at every frame rate.
    const double now = Time().RealNow(), due = lastShotTime + 60 / equippedWeapon->GetRateOfFire();
    lastShotTime = now - due < Time().RealDelta() ? due : now;
    const WeaponType type = equippedWeapon->weaponType;
    if (!magicStick) magicStick = dynamic_cast<MagicStick*>(inventory->GetWeaponByType(WeaponType::MagicStick));
    if (characterAnimator && !HasNoFireAnimation(type) && !(magicStick && magicStick->gravityUp))
        characterAnimator->CrossFadeSeconds("Fire", 0.05f, layerOverlay);
    equippedWeapon->Fire(aiming && equippedWeaponScope ? equippedWeaponScope->GetMultiplierSpread() : 1);

    if (equippedWeapon->HasAmmunition()) {
        if (equippedWeapon->IsBoltAction()) {
            bolting = true;
            if (characterAnimator) characterAnimator->SetBool(AHashes::Bolt, true);
        }
        if (type == WeaponType::RocketLauncher) PlayReloadAnimation();
    } else if (type != WeaponType::Crowbar) {
        if (auto* panel = ChangeWeaponPanel::Instance())
            panel->Equip(WeaponType::Crowbar, true);
        else
            OnTryInventoryNext(WeaponType::Crowbar, true);
    }
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
}

// --- Other actions ---

void Character::PlayReloadAnimation() {
    if (!equippedWeapon) return;
    const bool hasRounds = equippedWeapon->HasAmmunition();
    const char* state = equippedWeapon->HasCycledReload() ? "Reload Open" : hasRounds ? "Reload" : "Reload Empty";
    if (characterAnimator) characterAnimator->Play(state, layerActions, 0);
    if (equippedWeapon->weaponType != WeaponType::RocketLauncher || hasRounds) {
        reloading = true;
        if (characterAnimator) characterAnimator->SetBool(AHashes::Reloading, true);
    }
    equippedWeapon->Reload();
}

void Character::OnTryPlayReload(const ActionContext& context) {
    if (context.phase == ActionPhase::Performed && cursorLocked && CanPlayAnimationReload()) PlayReloadAnimation();
}

void Character::OnTryInspect(const ActionContext& context) {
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

void Character::OnTryAiming(const ActionContext& context) {
    if (cursorLocked) Hold(holdingButtonAim, holdToAim, context.phase);
}

void Character::OnTryRun(const ActionContext& context) {
    if (cursorLocked) Hold(holdingButtonRun, holdToRun, context.phase);
}

void Character::OnTryHolster(const ActionContext& context) {
    if (!cursorLocked || IsActing()) return;
    if (context.phase == ActionPhase::Performed)
        SetHolstered(!holstered);
    else if (context.phase == ActionPhase::Started && holstered)
        SetHolstered(false);
}

void Character::SetHolstered(bool now) {
    holstered = now;
    holstering = true;
    if (characterAnimator) characterAnimator->SetBool(AHashes::Holstered, now);
}

void Character::OnTryThrowGrenade(const ActionContext& context) {
    if (context.phase != ActionPhase::Performed || !cursorLocked || !CanPlayAnimationGrenadeThrow()) return;
    throwingGrenade = true;
    if (!characterAnimator) return;
    characterAnimator->CrossFadeSeconds("Grenade Throw", 0.15f,
                                        characterAnimator->LayerIndex("Layer Actions Arm Left"));
    characterAnimator->CrossFadeSeconds("Grenade Throw", 0.05f,
                                        characterAnimator->LayerIndex("Layer Actions Arm Right"));
}

void Character::Grenade() {
    if (!grenadePrefab || !cameraWorld) return;
    if (!grenadesUnlimited) --grenadeCount;
    const Transform& eyes = cameraWorld->transform;
    Instantiate(*grenadePrefab, eyes.Position() + eyes.Forward() * grenadeSpawnOffset, eyes.Rotation());
}

void Character::OnTryMelee(const ActionContext& context) {
    if (context.phase != ActionPhase::Performed || !cursorLocked || !CanPlayAnimationFire()) return;
    meleeing = true;
    if (!characterAnimator) return;
    for (const char* layer : {"Layer Actions Arm Left", "Layer Actions Arm Right"})
        characterAnimator->CrossFadeSeconds("Knife Attack", 0.05f, characterAnimator->LayerIndex(layer));
}

void Character::OnUpdateTutorial(const ActionContext& context) {
    if (context.phase == ActionPhase::Started) tutorialTextVisible = true;
    if (context.phase == ActionPhase::Canceled) tutorialTextVisible = false;
}

void Character::OnLook(Vector2 input) {
    axisLook = input;
    if (equippedWeapon && equippedWeaponScope)
        axisLook *= aiming ? equippedWeaponScope->GetMultiplierMouseSensitivity() : GlobalSettings::LookSensitivity();
}

void Character::OnTryJump() {
    if (movement) movement->Jump();
}

void Character::OnTryJeckPack(float boost) {
    if (movement) movement->JeckPackBoost(boost);
}

bool Character::IsLowered() const { return lowerWeapon && lowerWeapon->IsLowered(); }

bool Character::IsCrouching() const { return movement && movement->IsCrouching(); }

bool Character::IsOutOfPlay() const { return LocalPlayer::Instance() != this; }

// --- His body ---

void Character::TakeHit(const Hit& hit) {
    if (!characterHealth || (hit.blast && IsInsideShield())) return;
    characterHealth->TakeDamage(hit.amount, hit.Sender());
}

void Character::Heal(int points) {
    if (characterHealth) characterHealth->AddHp(points);
}

bool Character::IsAlive() const { return characterHealth && characterHealth->Alive(); }

float Character::HitPoints() const { return characterHealth ? characterHealth->health : 0; }

float Character::MaxHitPoints() const { return characterHealth ? characterHealth->maxHealth : 0; }

// --- Ammunition, and the events of the arms' clips ---

void Character::SetAmunitionFullAll() {
    if (inventory) inventory->SetAmunitionFullTotal();
}

void Character::SetAmmunitionFull() {
    if (auto* weapon = dynamic_cast<Weapon*>(equippedWeapon.Get())) weapon->SetAmmunitionTotal();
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

void Character::EjectCasing() {
    if (equippedWeapon) equippedWeapon->EjectCasing();
}

void Character::FillAmmunition(int amount) {
    if (equippedWeapon) equippedWeapon->FillAmmunition(amount);
}

void Character::SetActiveMagazine(int active) {
    if (equippedWeaponMagazine) equippedWeaponMagazine->gameObject.SetActive(active != 0);
}

void Character::SetSlideBack(int back) {
    if (equippedWeapon) equippedWeapon->SetSlideBack(back);
}

void Character::SetActiveKnife(int active) {
    if (knife) knife->SetActive(active != 0);
}

void Character::AnimationEndedBolt() {
    bolting = false;
    if (characterAnimator) characterAnimator->SetBool(AHashes::Bolt, false);
}

}  // namespace game::Ombrevo::Kestrune
