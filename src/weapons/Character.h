#pragma once

#include <limits>
#include <optional>

#include "core/Singleton.h"
#include "engine/anim/AnimatorName.h"
#include "engine/input/InputActions.h"
#include "player/FireButtonPressedState.h"
#include "player/LocalPlayer.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/WeaponType.h"

namespace game {
class CameraFieldOfView;
class CharacterHealth;
class CharacterTargetRay;
class GravyButton;
class IKAttachmentsManager;
class MagicStick;
}  // namespace game

namespace game::Ombrevo::Kestrune {

class LowerWeapon;
class MagazineBehaviour;
class Motion;
class MotionApplier;
class Movement;
class ScopeBehaviour;
class WeaponAttachmentManagerBehaviour;
class WeaponBehaviour;

// The offline player: a first-person character whose arms and weapon a second camera draws over the world. It turns
// what the player asks for (fire, aim, run, reload, throw, change the weapon …) into animations and calls on the weapon
// in hand. Reached from everywhere as Character::Instance().
//
// Reloading, throwing, striking and the like are flags that are set when the action starts and cleared by an event of
// the arms' clip; nearly every other action waits for them.
class Character : public Singleton<Character, CharacterBehaviour>, public LocalPlayer {
public:
    using Singleton<Character, CharacterBehaviour>::Instance;

    // --- Designer's values ---
    Ref<Motion> _jumpMotion, _landMotion;
    Ref<Kestrune::MotionApplier> _motionApplier;
    Ref<game::CharacterTargetRay> characterTargetRay;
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
    float defaultMaxUnitHeight = std::numeric_limits<float>::max();
    Ref<GameObject> flashLight;

    // --- State that others read and write ---
    Vector2 axisMovement;  // the input writes it every frame
    bool freeCamMode = false;
    bool DiedFromFall = false;
    float maxUnitHeight = std::numeric_limits<float>::max();  // free height above the player
    Ref<CharacterHealth> characterHealth;
    Ref<Movement> movement;
    Ref<IKAttachmentsManager> ikAttachmentsManager;
    Ref<Transform> lastSpawnPoint;

    // Raised whenever an equip starts.
    static inline Static<Event<WeaponType>> OnChangedWeapon;

    WeaponBehaviour* EquippedWeapon() const { return equippedWeapon.Get(); }
    WeaponType EquippingWeaponType() const { return _equippingWeaponType; }  // the one asked for last
    Kestrune::MotionApplier* MotionApplier() const { return _motionApplier.Get(); }
    game::CharacterTargetRay* CharacterTargetRay() const { return characterTargetRay.Get(); }

    // --- What the player's controls ask for ---
    void OnTryFire(FireButtonPressedState state);
    void OnLook(Vector2 input);
    void OnMove(Vector2 input) { axisMovement = input; }
    void OnTryJump();
    void OnTryJeckPack(float boost);
    // The one way to change weapons. After a respawn it also works in the middle of an action. Answers whether he may.
    bool OnTryInventoryNext(WeaponType type, bool fromRespawn = false);
    void OnTryPlayReload(const ActionContext& context);
    void OnTryInspect(const ActionContext& context);
    void OnTryAiming(const ActionContext& context);
    void OnTryHolster(const ActionContext& context);
    void OnTryThrowGrenade(const ActionContext& context);
    void OnTryMelee(const ActionContext& context);
    void OnTryRun(const ActionContext& context);
    void OnUpdateTutorial(const ActionContext& context);

    // --- What other parts of the game ask for ---
    void PlayReloadAnimation();
    void SetAmunitionFullAll();
    void SetAmmunitionFull();
    void SetActiveAllMagazines();
    void FillAmmunitionX2();
    bool CanChangeWeapon() const;
    float GetMaxDistanceToTarget(const IActorTarget& target) const { return target.Size() / 2 + 2.2f; }
    bool IsInsideShield() const override;
    void SetPosToSpawnPoint();
    void SetPosAndRotToSpawnPoint_PvpArena();
    void SetPosition(Vector3 position);  // without sweeping through what lies between
    void Scale(float factor);
    void EnableJumpMotion();
    void DisableJumpMotion();

    engine::Transform& TargetTransform() override { return transform; }
    float Size() const override { return _defaultSize; }
    void TakeHit(const Hit& hit) override;
    int ViewId() const override { return 0; }
    TeamsManager::TeamType TeamOfPlayer() const override { return TeamsManager::TeamType::None; }
    bool IsAlive() const override;
    bool IsAway() const override { return freeCamMode; }
    Camera* Eyes() const override { return cameraWorld.Get(); }
    HandTool InHand() const override;
    bool Take(HandTool tool) override;
    IGravityGun* GravityGun() const override;
    void MoveTo(Vector3 place) override { SetPosition(place); }
    void Heal(int points) override;
    float HitPoints() const override;
    float MaxHitPoints() const override;

    int GetShotsFired() const override { return shotsFired; }
    bool IsOutOfPlay() const override;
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
    void OnDisable() override;
    void Update() override;

private:
    bool IsActing() const;  // reloads, throws, strikes, works the bolt or looks at the weapon
    bool CanPlayAnimationFire() const { return !holstered && !holstering && !IsActing(); }
    bool CanPlayAnimationGrenadeThrow() const;
    bool CanPlayAnimationReload() const;
    bool CanAim() const;
    bool CanRun() const;
    void RefreshWeaponSetup();
    void FireWhileHeld();
    void UpdateAnimator();
    void UpdateFieldOfView();
    bool IsNextShotDue() const;
    void Fire();
    void FireEmpty();
    void SetHolstered(bool now);
    Routine Equip(WeaponType type);
    void HandOverControls(WeaponType type);
    void FaceTo(float yaw);
    Routine HoldAtSpawnPoint();

    Ref<CameraFieldOfView> _cameraFieldOfView;
    Ref<WeaponBehaviour> equippedWeapon;
    Ref<WeaponAttachmentManagerBehaviour> weaponAttachmentManager;
    Ref<ScopeBehaviour> equippedWeaponScope;
    Ref<MagazineBehaviour> equippedWeaponMagazine;
    Ref<MagicStick> magicStick;
    Ref<GravyButton> gravyButton;
    WeaponType _equippingWeaponType = WeaponType::GravyGun;
    float _defaultSize = 1.5f;

    bool aiming = false, wasAiming = false, running = false, holstered = false;
    bool reloading = false, inspecting = false, throwingGrenade = false, meleeing = false, holstering = false,
         bolting = false;
    bool holdingButtonAim = false, holdingButtonRun = false, holdingButtonFire = false;
    bool tutorialTextVisible = false, cursorLocked = true, _jumpMotionEnabled = true;
    double lastShotTime = 0;  // real time, of a shot or an empty click
    int layerOverlay = -1, layerHolster = -1, layerActions = -1;
    float aimingAlpha = 0, crouchingAlpha = 0, runningAlpha = 0;
    Vector2 axisLook;
    int grenadeCount = 0;
    int shotsFired = 0;
};

}  // namespace game::Ombrevo::Kestrune
