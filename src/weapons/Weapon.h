#pragma once

#include <string>
#include <utility>

#include "engine/physics/RaycastHit.h"
#include "weapons/WeaponBehaviour.h"

namespace game {
class MuzzleFlash;
class Pool;
}  // namespace game

namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;
class GripBehaviour;
class IAudioManagerService;
class LaserBehaviour;
class MagazineBehaviour;
class MuzzleBehaviour;
class ScopeBehaviour;

// The base of all hand weapons and tools of the offline player. It has their settings and rounds and the usual shot,
// which sends projectiles from a pool along the player's view. The character decides when it fires and reloads. Most
// weapons override Fire; those that override Wake, Start or Update must call these first.
//
// There is no reserve of rounds: a reload always fills the magazine.
class Weapon : public WeaponBehaviour {
public:
    // --- Designer's values ---
    SpriteRef icon;  // on the weapon panel
    std::string weaponName;
    float multiplierMovementSpeed = 1;
    bool automatic = false;   // fires while the button is held
    bool boltAction = false;  // the bolt is worked after each shot
    int shotCount = 1;        // projectiles in each shot
    float spread = 0.25f;     // degrees
    float projectileImpulse = 400;
    int roundsPerMinutes = 200;
    bool cycledReload = false;
    bool canReloadWhenFull = true;
    bool automaticReloadOnEmpty = false;
    float automaticReloadOnEmptyDelay = 0.25f;
    Ref<Transform> socketEjection;  // place where casings fly out
    bool canReloadAimed = true;
    Ref<GameObject> prefabCasing;
    Ref<GameObject> prefabProjectile;
    AnimatorControllerRef controller;  // for the arms that hold the weapon
    SpriteRef spriteBody;
    AudioClipRef audioClipHolster, audioClipUnholster;
    AudioClipRef audioClipReload, audioClipReloadEmpty, audioClipReloadOpen, audioClipReloadInsert,
        audioClipReloadClose;
    AudioClipRef audioClipFireEmpty, audioClipBoltAction;
    Ref<Transform> firePoint;  // place where projectiles start
    Ref<AudioSource> soundFire;
    float damage = 0;  // 0: the projectile's own damage
    Ref<Pool> pool;
    Ref<MuzzleFlash> muzzleFlash;
    float fireDelay = 0;  // tenths of a second from the press of the button to the first shot

    // --- State ---
    Ref<Animator> animator;
    Ref<WeaponAttachmentManagerBehaviour> attachmentManager;
    int ammunitionCurrent = 0;
    Ref<ScopeBehaviour> scopeBehaviour;
    Ref<MagazineBehaviour> magazineBehaviour;
    Ref<MuzzleBehaviour> muzzleBehaviour;
    Ref<LaserBehaviour> laserBehaviour;
    Ref<GripBehaviour> gripBehaviour;
    Ref<CharacterBehaviour> characterBehaviour;
    Ref<Transform> playerCamera;
    bool initied = false;  // the player has held it, so its magazine was filled
    float delayTime = 0;   // seconds since the button was pressed, for fireDelay

    int AmCurrent() const { return ammunitionCurrent; }

    SpriteRef GetSpriteBody() const override { return spriteBody; }
    float GetMultiplierMovementSpeed() const override { return multiplierMovementSpeed; }
    AudioClipRef GetAudioClipHolster() const override { return audioClipHolster; }
    AudioClipRef GetAudioClipUnholster() const override { return audioClipUnholster; }
    AudioClipRef GetAudioClipReload() const override { return audioClipReload; }
    AudioClipRef GetAudioClipReloadEmpty() const override { return audioClipReloadEmpty; }
    AudioClipRef GetAudioClipReloadOpen() const override { return audioClipReloadOpen; }
    AudioClipRef GetAudioClipReloadInsert() const override { return audioClipReloadInsert; }
    AudioClipRef GetAudioClipReloadClose() const override { return audioClipReloadClose; }
    AudioClipRef GetAudioClipFireEmpty() const override { return audioClipFireEmpty; }
    AudioClipRef GetAudioClipBoltAction() const override { return audioClipBoltAction; }
    AudioClipRef GetAudioClipFire() const override;
    int GetAmmunitionCurrent() const override { return ammunitionCurrent; }
    int GetAmmunitionTotal() const override;
    bool HasCycledReload() const override { return cycledReload; }
    Animator* GetAnimator() const override { return animator.Get(); }
    bool CanReloadAimed() const override { return canReloadAimed; }
    bool IsAutomatic() const override { return automatic; }
    bool HasAmmunition() const override { return ammunitionCurrent > 0; }
    bool IsFull() const override { return ammunitionCurrent >= GetAmmunitionTotal(); }
    bool IsBoltAction() const override { return boltAction; }
    bool GetAutomaticallyReloadOnEmpty() const override { return automaticReloadOnEmpty; }
    float GetAutomaticallyReloadOnEmptyDelay() const override { return automaticReloadOnEmptyDelay; }
    bool CanReloadWhenFull() const override { return canReloadWhenFull; }
    float GetRateOfFire() const override { return float(roundsPerMinutes); }
    float GetFieldOfViewMultiplierAim() const override;
    float GetFieldOfViewMultiplierAimWeapon() const override;
    AnimatorControllerRef GetAnimatorController() const override { return controller; }
    WeaponAttachmentManagerBehaviour* GetAttachmentManager() const override { return attachmentManager.Get(); }

    void Fire(float spreadMultiplier = 1) override;
    void Reload() override;
    void FillAmmunition(int amount) override;
    void FillAmmunitionX2() override;  // fills two magazines at once; later reloads fill one again
    void SetSlideBack(int back) override;
    void EjectCasing() override;
    virtual void OnActivated() {}
    virtual void OnDeactivated() {}

    void SetAmmunitionTotal();  // fills one magazine
    void InitMagazine();
    void MuzzleEmit();
    // Finds the thing that the player looks at, up to 40 m away.
    bool TryGetHit(RaycastHit& hit, uint32_t layerMask, bool ignoreTriggers) const;

    void Wake() override;
    void Start() override;
    void Update() override;

protected:
    // Whether the player holds the fire button down. Always false while the weapon is put away.
    bool IsFireButtonPressed() const;
    // Returns false in the first shot of each press of the fire button, and true in the shots that follow while it is
    // held. Call it once in Fire.
    bool IsRepeatedShot() { return std::exchange(hasShot, true); }
    // Takes one round and shows the shot: the weapon's animation and the effect of the muzzle.
    void SpendRound();
    // Sends one projectile from the muzzle.
    virtual void LaunchProjectile(float spreadMultiplier);
    // Returns the place of the muzzle, or that of the eyes if the weapon reaches through a wall at which the player
    // stands.
    Vector3 StartOfShot(Vector3 muzzle) const;
    Quaternion ShotRotation(float spreadMultiplier) const;  // along the view, with a random deviation within the spread
    virtual IAudioManagerService& Sounds() const;

private:
    bool hasShot = false;    // for IsRepeatedShot, since the button was pressed
    double lastTryTime = 0;  // game time of the last call of Fire, also of calls before fireDelay is over
};

}  // namespace game::Ombrevo::Kestrune
