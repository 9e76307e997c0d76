#pragma once

#include <string>

#include "engine/anim/AnimatorController.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "online/session/BulletData.h"
#include "online/session/GunType.h"
#include "online/session/PlayerState.h"
#include "online/session/bl_CustomGunBase.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_GunInfo.h"

namespace game {

class CrowbarAnimationAndHit;
class SniperScopeController;

namespace TarnwickOnline {

class bl_PlayerReferences;
class bl_WeaponAnimationBase;
class bl_WeaponFXBase;

// A gun or hand tool of a player in a room, as he sees it himself. Only he fires it; what the others see of it is a
// bl_NetworkGun.
class bl_Gun : public Component {
public:
    enum class ReloadPer { Magazine, Bullet };

    // --- Designer's values; the rest stands in the game's data under its id ---
    int GunID = 0;  // also its place among the player's guns
    GunType WeaponType = GunType::None;
    Ref<bl_CustomGunBase> customWeapon;                      // what it does in place of shooting
    Ref<game::SniperScopeController> SniperScopeController;  // of a sniper rifle
    int bulletsPerClip = 30, numberOfClips = 3, maxNumberOfClips = 6;
    int extraBullets = 0;  // rounds that the magazine holds in addition to bulletsPerClip
    bool AutoReload = true;
    ReloadPer reloadPer = ReloadPer::Magazine;
    int pelletsPerShot = 1, roundsPerBurst = 3;
    float lagBetweenBurst = 0.1f;  // seconds
    std::string BulletName;        // of the template that it shoots
    float impactForce = 10, bulletSpeed = 300, bulletDropFactor = 0.1f;
    float delayFireOnSprinting = 0;                      // seconds before the first shot
    Ref<CrowbarAnimationAndHit> crowbarAnimationAndHit;  // of what strikes
    // How far bullets stray: from one part of the range to another, which a burst reaches and a pause takes back.
    float defaultSpreadRange = 1;  // metres a second beside their way
    float spreadMin = 0.5f, spreadMax = 1, spreadPerSecond = 1, decreaseSpreadPerSec = 1;
    float RecoilAmount = 1, RecoilSpeed = 2;
    AnimatorControllerRef Arms;  // what the arms do with it
    Ref<Transform> muzzlePoint, ejectionPoint;
    Ref<GameObject> shell;  // flies out at every shot
    Ref<bl_WeaponFXBase> weaponFX;
    Ref<bl_WeaponAnimationBase> WeaponAnimation;
    ShakerPresent shakerPresent;
    AudioClipRef TakeSound, FireSound, DryFireSound, ReloadSound;

    // --- Its state ---
    BulletData BulletSettings;  // of the last shot
    PlayerFPState FPState = PlayerFPState::Idle;
    bool isFiring = false, isAiming = false, isReloading = false;
    bool HaveInfinityAmmo = false;

    const bl_GunInfo& Info() const;
    float WeaponWeight() const { return Info().Weight; }   // slows who holds it
    int BulletsLeft() const { return bulletsLeft; }        // in the magazine
    int RemainingClips() const { return remainingClips; }  // in reserve: rounds, or magazines, as the game's data say
    int BulletsPerMagazine() const { return bulletsPerClip + extraBullets; }
    bool UsesProjectiles() const { return WeaponType == GunType::Launcher || WeaponType == GunType::Grenade; }
    bool IsEmpty() const { return bulletsLeft <= 0 && remainingClips <= 0 && !HaveInfinityAmmo; }
    // Of one that was dropped.
    void SetAmmunition(int bullets, int clips);
    void Initialized();  // before the first use
    // Does nothing while it reloads, when it is full, and without reserve.
    void Reload(float delay = 0);
    void FillMagazine();
    // Answers whether it could use them.
    bool OnPickUpAmmo(int bullets, int projectiles, int gunId);
    void SpendRound();  // one shot has left: with what is seen, heard and felt of it

    void ShowShot() const;  // its own movement and sound

    // Whether it has a component of this kind, which makes it a tool of its own.
    template <class T> bool Carries() const {
        return (customWeapon && customWeapon->GetComponent<T>()) || GetComponentInChildren<T>(true);
    }

    void Wake() override { Initialized(); }
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    void PullTrigger();
    void FireEmpty();
    void TryFire(bool automatic);
    Routine FireLater(bool automatic);
    void GunTypeFire(bool automatic);
    void FireCustom();
    void FireInTurn(int pellets);
    Routine FireBurst();
    void FireOneShot();
    void Strike();
    Routine HitPlayersBefore();
    Routine ReloadInTime(float delay);
    Routine InsertRounds();
    void SetBulletsLeft(int rounds);
    void ShowHands(PlayerFPState state);

    bool isInitialized = false;
    int bulletsLeft = 0, remainingClips = 0;
    bool reloadWasCutOff = false;
    bool pulled = false;            // the trigger
    bool pendingFirstShot = false;  // he has to slow down first
    bool isBursting = false;
    double nextFireTime = 0, lastShotTime = -1000;  // game time
    float spread = 0;
};

}  // namespace TarnwickOnline

}  // namespace game
