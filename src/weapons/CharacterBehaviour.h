#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

class InventoryBehaviour;

// The first-person player as weapons, view motions and displays know him. There is one subclass for offline play and
// one for rooms.
class CharacterBehaviour : public Component {
public:
    // True for the offline player while a room is open: his arms neither act nor make sounds.
    virtual bool IsOutOfPlay() const { return false; }

    virtual int GetShotsFired() const = 0;  // number of shots in the current burst
    virtual bool IsLowered() const = 0;
    virtual Camera* GetCameraWorld() const = 0;
    virtual Camera* GetCameraDepth() const = 0;  // draws the arms and the weapon over the world
    virtual InventoryBehaviour* GetInventory() const = 0;
    virtual int GetGrenadesCurrent() const = 0;
    virtual int GetGrenadesTotal() const = 0;
    virtual bool IsRunning() const = 0;
    virtual bool IsHolstered() const = 0;
    virtual bool IsCrouching() const = 0;
    virtual bool IsReloading() const = 0;
    virtual bool IsThrowingGrenade() const = 0;
    virtual bool IsMeleeing() const = 0;
    virtual bool IsAiming() const = 0;
    virtual bool IsCursorLocked() const = 0;
    virtual bool IsTutorialTextVisible() const = 0;
    virtual Vector2 GetInputMovement() const = 0;
    virtual Vector2 GetInputLook() const = 0;
    virtual const std::vector<AudioClipRef>& GetAudioClipsGrenadeThrow() const = 0;
    virtual const std::vector<AudioClipRef>& GetAudioClipsMelee() const = 0;
    virtual bool IsInspecting() const = 0;
    virtual bool IsHoldingButtonFire() const = 0;

    // These are called by events of the arms' animation clips.
    virtual void EjectCasing() = 0;
    virtual void FillAmmunition(int amount) = 0;  // 0: a whole magazine
    virtual void Grenade() = 0;
    virtual void SetActiveMagazine(int active) = 0;
    virtual void AnimationEndedBolt() = 0;
    virtual void AnimationEndedReload() = 0;
    virtual void AnimationEndedGrenadeThrow() = 0;
    virtual void AnimationEndedMelee() = 0;
    virtual void AnimationEndedInspect() = 0;
    virtual void AnimationEndedHolster() = 0;
    virtual void SetSlideBack(int back) = 0;
    virtual void SetActiveKnife(int active) = 0;
};

}  // namespace game::Ombrevo::Kestrune
