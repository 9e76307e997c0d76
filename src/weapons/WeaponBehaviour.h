#pragma once

#include "engine/anim/AnimatorController.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"
#include "engine/render/Texture.h"
#include "weapons/HandTool.h"
#include "weapons/WeaponType.h"

namespace game::Ombrevo::Kestrune {

class WeaponAttachmentManagerBehaviour;

// A hand weapon or tool, for the player's character and for displays.
class WeaponBehaviour : public Component {
public:
    bool playFireSound = true;  // false: the arms' clips play none of this weapon's sounds
    bool showAmmoAmount = true;
    WeaponType weaponType = WeaponType::AssaultRifle1;
    HandTool tool = HandTool::Firearm;  // purpose of the weapon, for code that works offline and in rooms

    virtual SpriteRef GetSpriteBody() const = 0;
    virtual float GetMultiplierMovementSpeed() const = 0;
    virtual AudioClipRef GetAudioClipHolster() const = 0;
    virtual AudioClipRef GetAudioClipUnholster() const = 0;
    virtual AudioClipRef GetAudioClipReload() const = 0;
    virtual AudioClipRef GetAudioClipReloadEmpty() const = 0;
    virtual AudioClipRef GetAudioClipReloadOpen() const = 0;
    virtual AudioClipRef GetAudioClipReloadInsert() const = 0;
    virtual AudioClipRef GetAudioClipReloadClose() const = 0;
    virtual AudioClipRef GetAudioClipFireEmpty() const = 0;
    virtual AudioClipRef GetAudioClipBoltAction() const = 0;
    virtual AudioClipRef GetAudioClipFire() const = 0;
    virtual int GetAmmunitionCurrent() const = 0;
    virtual int GetAmmunitionTotal() const = 0;  // rounds in one magazine
    virtual bool HasCycledReload() const = 0;    // whether rounds are loaded one by one
    virtual Animator* GetAnimator() const = 0;   // the weapon's own animator, not that of the arms
    virtual bool CanReloadAimed() const = 0;
    virtual bool IsAutomatic() const = 0;
    virtual bool HasAmmunition() const = 0;
    virtual bool IsFull() const = 0;
    virtual bool IsBoltAction() const = 0;
    virtual bool GetAutomaticallyReloadOnEmpty() const = 0;
    virtual float GetAutomaticallyReloadOnEmptyDelay() const = 0;  // seconds
    virtual bool CanReloadWhenFull() const = 0;
    virtual float GetRateOfFire() const = 0;  // rounds a minute
    virtual float GetFieldOfViewMultiplierAim() const = 0;
    virtual float GetFieldOfViewMultiplierAimWeapon() const = 0;
    virtual AnimatorControllerRef GetAnimatorController() const = 0;  // for the arms that hold it
    virtual WeaponAttachmentManagerBehaviour* GetAttachmentManager() const = 0;

    virtual void Fire(float spreadMultiplier = 1) = 0;
    virtual void Reload() = 0;
    virtual void FillAmmunition(int amount) = 0;  // 0: a whole magazine
    virtual void FillAmmunitionX2() {}
    virtual void SetSlideBack(int back) = 0;
    virtual void EjectCasing() = 0;
};

}  // namespace game::Ombrevo::Kestrune
