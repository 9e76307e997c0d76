#pragma once

#include <string>

#include "engine/anim/AnimatorController.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"
#include "online/session/BulletData.h"
#include "online/session/GunType.h"
#include "online/session/PlayerState.h"
#include "online/session/bl_CustomGunBase.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_GunInfo.h"

namespace game {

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
    bool AutoReload = true;
    ReloadPer reloadPer = ReloadPer::Magazine;
    int pelletsPerShot = 1, roundsPerBurst = 3;
    float lagBetweenBurst = 0.1f;  // seconds
    std::string BulletName;        // of the template that it shoots
    float impactForce = 10, bulletSpeed = 300, bulletDropFactor = 0.1f;
    float delayFireOnSprinting = 0;  // seconds
    float spreadMin = 0, spreadMax = 1, spreadPerSecond = 1, decreaseSpreadPerSec = 1;
    float RecoilAmount = 1, RecoilSpeed = 2;
    AnimatorControllerRef Arms;  // what the arms do with it
    Ref<Transform> muzzlePoint;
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
    float WeaponWeight() const;  // slows who holds it
    int BulletsLeft() const;     // in the magazine
    int RemainingClips() const;  // in reserve: rounds, or magazines, as the game's data say
    int BulletsPerMagazine() const { return bulletsPerClip; }
    void Reload(float delay = 0);
    void FillMagazine();
    // Answers whether it could use them.
    bool OnPickUpAmmo(int bullets, int projectiles, int gunId);

    void ShowShot() const;  // its own movement and sound

    // Whether it has a component of this kind, which makes it a tool of its own.
    template <class T> bool Carries() const {
        return (customWeapon && customWeapon->GetComponent<T>()) || GetComponentInChildren<T>(true);
    }
};

}  // namespace TarnwickOnline

}  // namespace game
