#pragma once

#include <optional>

#include "engine/anim/AnimatorName.h"
#include "engine/input/InputActions.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/PlayerControls.h"
#include "weapons/WeaponType.h"

namespace game {
class CameraFieldOfView;
class IKAttachmentsManager;
}  // namespace game

namespace game::Ombrevo::Kestrune {

class LowerWeapon;
class MagazineBehaviour;
class Movement;
class ScopeBehaviour;
class WeaponAttachmentManagerBehaviour;
class WeaponBehaviour;

// A first-person character with a weapon in his hands, offline or in a room. It turns the player's commands (fire, aim,
// run, reload, throw, strike …) into animations of the arms and calls of the weapon.
//
// Reloading, throwing, striking and similar actions are flags. Each is set when the action starts and cleared by an
// event of the arms' animation clip. Nearly every other action waits until they are cleared.
class ArmedCharacter : public CharacterBehaviour, public virtual PlayerControls {
public:
    // --- Designer's values ---
    Ref<LowerWeapon> lowerWeapon;
    int weaponIndexEquippedAtStart = 0;
    Ref<InventoryBehaviour> inventory;
    bool grenadesUnlimited = false;
    int grenadeTotal = 10;
    float grenadeSpawnOffset = 1;  // metres in front of the eyes
    Ref<GameObject> grenadePrefab;
    Ref<GameObject> knife;
    Ref<Camera> cameraWorld, cameraDepth;
    float dampTimeTurning = 0.4f, dampTimeLocomotion = 0.15f, dampTimeAiming = 0.3f;
    float runningInterpolationSpeed = 12;
    float aimingSpeedMultiplier = 1;
    Ref<Animator> characterAnimator;  // of the arms
    float fieldOfView = 100;          // degrees
    float fieldOfViewRunningMultiplier = 1.05f;
    float fieldOfViewWeapon = 55;
    std::vector<AudioClipRef> audioClipsMelee, audioClipsGrenadeThrow;
    bool holdToRun = true, holdToAim = true;

    // --- State that other classes read and write ---
    Vector2 axisMovement;  // the last movement command
    Ref<Movement> movement;
    Ref<IKAttachmentsManager> ikAttachmentsManager;

    WeaponBehaviour* EquippedWeapon() const { return equippedWeapon.Get(); }

    // --- Commands of the player's controls ---
    void OnTryFire(FireButtonPressedState state) override = 0;
    void OnLook(Vector2 input) override;
    void OnMove(Vector2 input) override { axisMovement = input; }
    void OnTryJump() override;
    void OnTryJeckPack(float boost) override;
    void PlayReloadAnimation() override;
    void SetAmmunitionFull() override;
    bool CanChangeWeapon() const override;
    void OnTryPlayReload(const ActionContext& context);
    virtual void OnTryInspect(const ActionContext& context);
    void OnTryAiming(const ActionContext& context);
    void OnTryHolster(const ActionContext& context);
    void OnTryThrowGrenade(const ActionContext& context);
    void OnTryMelee(const ActionContext& context);
    void OnTryRun(const ActionContext& context);
    void OnUpdateTutorial(const ActionContext& context);

    // --- Calls from other parts of the game ---
    int GetShotsFired() const override { return shotsFired; }
    bool IsLowered() const override;
    Camera* GetCameraWorld() const override { return cameraWorld.Get(); }
    Camera* GetCameraDepth() const override { return cameraDepth.Get(); }
    InventoryBehaviour* GetInventory() const override { return inventory.Get(); }
    int GetGrenadesCurrent() const override { return grenadeCount; }
    int GetGrenadesTotal() const override { return grenadeTotal; }
    bool IsRunning() const override { return running; }
    bool IsHolstered() const override { return holstered; }
    bool IsCrouching() const override;
    bool IsReloading() const override { return reloading; }
    bool IsThrowingGrenade() const override { return throwingGrenade; }
    bool IsMeleeing() const override { return meleeing; }
    bool IsAiming() const override { return aiming; }
    bool IsCursorLocked() const override { return cursorLocked; }
    bool IsTutorialTextVisible() const override { return tutorialTextVisible; }
    Vector2 GetInputMovement() const override { return axisMovement; }
    Vector2 GetInputLook() const override { return axisLook; }
    const std::vector<AudioClipRef>& GetAudioClipsGrenadeThrow() const override { return audioClipsGrenadeThrow; }
    const std::vector<AudioClipRef>& GetAudioClipsMelee() const override { return audioClipsMelee; }
    bool IsInspecting() const override { return inspecting; }
    bool IsHoldingButtonFire() const override { return holdingButtonFire; }
    void EjectCasing() override;
    void FillAmmunition(int amount) override;
    void Grenade() override;
    void SetActiveMagazine(int active) override;
    void AnimationEndedBolt() override;
    void AnimationEndedReload() override { reloading = false; }
    void AnimationEndedGrenadeThrow() override { throwingGrenade = false; }
    void AnimationEndedMelee() override { meleeing = false; }
    void AnimationEndedInspect() override { inspecting = false; }
    void AnimationEndedHolster() override { holstering = false; }
    void SetSlideBack(int back) override;
    void SetActiveKnife(int active) override;

    void Wake() override;
    void Start() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

protected:
    // --- Differences between the offline and the online character ---
    virtual void Fire() = 0;
    // Whether the arms count as busy until the clip of this reload ends.
    virtual bool IsBusyReloading() const { return true; }
    virtual float LookSensitivity() const;
    virtual bool ShowsItsView() const { return true; }  // this character's camera draws the world
    virtual bool HasHands() const { return true; }      // false while the character can't use his hands

    void PlayEmptyReload();  // plays the reload but adds no rounds
    bool IsActing() const;   // reloads, throws, strikes, works the bolt or inspects the weapon
    bool CanPlayAnimationFire() const { return HasHands() && !holstered && !holstering && !IsActing(); }
    bool IsNextShotDue() const;
    void CountShot();
    float SpreadMultiplier() const;  // factor; smaller while aiming through a scope
    void StartBolt();
    void FireEmpty();
    // Lowers the weapon. Returns whether the arms are doing so now; if true, wait until `holstering` is false.
    bool PutAway();
    void DrawWeapon();
    void RefreshWeaponSetup();
    // Ends all actions. Must be called when the arms' clips, which would end them, are stopped or replaced.
    void CutOffActions();
    void HoldGrips(const WeaponBehaviour* weapon);  // null: the hands return to their default places

    Ref<WeaponBehaviour> equippedWeapon;
    Ref<ScopeBehaviour> equippedWeaponScope;
    Ref<MagazineBehaviour> equippedWeaponMagazine;

    bool aiming = false, wasAiming = false, running = false, holstered = false;
    bool reloading = false, inspecting = false, throwingGrenade = false, meleeing = false, holstering = false,
         bolting = false;
    bool reloadFills = true;
    bool holdingButtonAim = false, holdingButtonRun = false, holdingButtonFire = false;
    bool tutorialTextVisible = false, cursorLocked = true;
    int layerOverlay = -1, layerHolster = -1, layerActions = -1;
    int shotsFired = 0;

private:
    bool CanPlayAnimationGrenadeThrow() const;
    bool CanPlayAnimationReload() const;
    bool CanAim() const;
    bool CanRun() const;
    void FireWhileHeld();
    void UpdateAnimator();
    void UpdateFieldOfView();
    void SetHolstered(bool now);

    Ref<CameraFieldOfView> _cameraFieldOfView;
    Ref<WeaponAttachmentManagerBehaviour> weaponAttachmentManager;
    double lastShotTime = 0;  // real time of the last shot or empty click
    float aimingAlpha = 0, crouchingAlpha = 0, runningAlpha = 0;
    Vector2 axisLook;
    int grenadeCount = 0;
};

}  // namespace game::Ombrevo::Kestrune
