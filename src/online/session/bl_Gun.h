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

// A gun or hand tool of a player in a room, as he sees it himself. Only its own player fires it; the others see a
// bl_NetworkGun in its place.
class bl_Gun : public Component {
public:
    enum class ReloadPer { Magazine, Bullet };

    // --- Designer's values; all others come from Info() ---
    int GunID = 0;  // also its place among the player's guns
    GunType WeaponType = GunType::None;
    Ref<bl_CustomGunBase> customWeapon;                      // replaces plain shooting; null for guns that just shoot
    Ref<game::SniperScopeController> SniperScopeController;  // null for all but sniper rifles
    int bulletsPerClip = 30, numberOfClips = 3, maxNumberOfClips = 6;
    int extraBullets = 0;  // rounds that the magazine holds in addition to bulletsPerClip
    bool AutoReload = true;
    ReloadPer reloadPer = ReloadPer::Magazine;
    int pelletsPerShot = 1, roundsPerBurst = 3;
    float lagBetweenBurst = 0.1f;  // seconds
    std::string BulletName;        // name of the template that the gun shoots
    float impactForce = 10, bulletSpeed = 300, bulletDropFactor = 0.1f;
    float delayFireOnSprinting = 0;                      // seconds that a running player needs before the first shot
    Ref<CrowbarAnimationAndHit> crowbarAnimationAndHit;  // only of weapons that strike
    // Spread of the bullets: it grows from spreadMin to spreadMax while the gun fires, and shrinks again in a pause.
    float defaultSpreadRange = 1;  // metres a second to the side, for a spread of 1
    float spreadMin = 0.5f, spreadMax = 1, spreadPerSecond = 1, decreaseSpreadPerSec = 1;
    float RecoilAmount = 1, RecoilSpeed = 2;
    AnimatorControllerRef Arms;  // animations of the arms that hold the gun
    Ref<Transform> muzzlePoint, ejectionPoint;
    Ref<GameObject> shell;  // flies out at every shot; null: nothing does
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
    float WeaponWeight() const { return Info().Weight; }   // slows the player who holds it
    int BulletsLeft() const { return bulletsLeft; }        // in the magazine
    int RemainingClips() const { return remainingClips; }  // in reserve: rounds or magazines, see bl_GameData::AmmoType
    int BulletsPerMagazine() const { return bulletsPerClip + extraBullets; }
    bool UsesProjectiles() const { return WeaponType == GunType::Launcher || WeaponType == GunType::Grenade; }
    bool IsEmpty() const { return bulletsLeft <= 0 && remainingClips <= 0 && !HaveInfinityAmmo; }
    // Sets the ammunition when the player takes a dropped gun.
    void SetAmmunition(int bullets, int clips);
    void Initialized();  // called before the first use
    // Does nothing while the gun reloads, when it is full, and without reserve.
    void Reload(float delay = 0);
    void FillMagazine();
    // Returns whether the gun could use them.
    bool OnPickUpAmmo(int bullets, int projectiles, int gunId);
    void SpendRound();  // spends one round, with everything that is seen, heard and felt of a shot

    void ShowShot() const;  // the movement and sound of the gun itself

    // Whether the gun has a component of this kind, which makes it a special tool.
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
    bool pulled = false;            // the trigger is held
    bool stopsReload = false;       // the player has pulled the trigger while rounds were inserted
    bool pendingFirstShot = false;  // a running player has to slow down first
    bool isBursting = false;
    double nextFireTime = 0, lastShotTime = -1000;  // game time
    float spread = 0;
};

}  // namespace TarnwickOnline

}  // namespace game
