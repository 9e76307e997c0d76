#pragma once

#include "engine/anim/Animator.h"
#include "weapons/motion/Feel.h"
#include "weapons/motion/ItemAnimationData.h"
#include "weapons/motion/Motion.h"

// All motions of the player's view and of the weapon in his hands. Their motionType says which of the two they move.
namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;
class InventoryBehaviour;
class LowerWeapon;
class MovementBehaviour;
class ScopeBehaviour;
class WeaponBehaviour;

// Moves the weapon to its place for the stance (standing, crouching, aiming, running) and for actions such as a reload.
class OffsetMotion : public Motion {
public:
    Ref<FeelManager> feelManager;
    Ref<Animator> characterAnimator;
    Ref<CharacterBehaviour> characterBehaviour;
    Ref<InventoryBehaviour> inventoryBehaviour;
    MotionType motionType = MotionType::Item;

    void Tick() override;
    Vector3 GetLocation() override;

private:
    // Data of the held weapon, found again when the weapon changes.
    Ref<WeaponBehaviour> weaponBehaviour;
    Ref<ItemAnimationDataBehaviour> itemAnimationDataBehaviour;
    Ref<ScopeBehaviour> scopeBehaviour;
};

// Lets the weapon lag behind when the player turns and walks.
class SwayMotion : public Motion {
public:
    Ref<FeelManager> feelManager;
    Ref<Animator> characterAnimator;
    Ref<InventoryBehaviour> inventoryBehaviour;
    Ref<CharacterBehaviour> characterBehaviour;
    MotionType motionType = MotionType::Item;

    void Tick() override;

protected:
    virtual Vector2 LookInput() const;  // in this frame
};

// Raises the view when the player jumps, and lowers it when he falls.
class JumpMotion : public Motion {
public:
    Ref<FeelManager> feelManager;
    Ref<MovementBehaviour> movementBehaviour;
    Ref<Animator> characterAnimator;
    MotionType motionType = MotionType::Camera;

    void Tick() override;
};

// Lowers the view for a moment when the player lands.
class LandMotion : public Motion {
public:
    Ref<FeelManager> feelManager;
    Ref<MovementBehaviour> movementBehaviour;
    Ref<Animator> characterAnimator;
    MotionType motionType = MotionType::Camera;

    void Tick() override;

private:
    double landingTime = 0;  // game time
};

// Tilts the view and the weapon when the player leans to a side.
class LeaningMotion : public Motion {
public:
    Ref<InventoryBehaviour> inventoryBehaviour;
    Ref<CharacterBehaviour> characterBehaviour;
    Ref<Animator> characterAnimator;
    MotionType motionType = MotionType::Camera;
    uint32_t wallLayers = 0;  // layers that stop the player's head

    void Tick() override;

private:
    float UpToWall(const ACurves& curves, float lean) const;
};

// Lowers the weapon in front of a wall.
class LoweredMotion : public Motion {
public:
    Ref<LowerWeapon> lowerWeapon;
    Ref<CharacterBehaviour> characterBehaviour;
    Ref<InventoryBehaviour> inventoryBehaviour;

    void Tick() override;
};

// Moves the view or the weapon by the recoil of shots.
class RecoilMotion : public Motion {
public:
    Ref<InventoryBehaviour> inventoryBehaviour;
    Ref<CharacterBehaviour> characterBehaviour;
    MotionType motionType = MotionType::Item;

    void Tick() override;
};

}  // namespace game::Ombrevo::Kestrune
