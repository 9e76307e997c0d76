#pragma once

#include "engine/anim/Animator.h"
#include "weapons/motion/Feel.h"
#include "weapons/motion/ItemAnimationData.h"
#include "weapons/motion/Motion.h"

// What moves the player's view and the weapon in his hands. Each has a type that says which of the two it moves.
namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;
class InventoryBehaviour;
class LowerWeapon;
class MovementBehaviour;
class ScopeBehaviour;
class WeaponBehaviour;

// The pose of the stance (standing, crouching, aiming, running), and the place to which actions take the weapon.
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
    // Of the weapon in hand: looked up when it changes.
    Ref<WeaponBehaviour> weaponBehaviour;
    Ref<ItemAnimationDataBehaviour> itemAnimationDataBehaviour;
    Ref<ScopeBehaviour> scopeBehaviour;
};

// The weapon lags behind when the player turns and walks.
class SwayMotion : public Motion {
public:
    Ref<FeelManager> feelManager;
    Ref<Animator> characterAnimator;
    Ref<InventoryBehaviour> inventoryBehaviour;
    Ref<CharacterBehaviour> characterBehaviour;
    MotionType motionType = MotionType::Item;

    void Tick() override;

protected:
    virtual Vector2 LookInput() const;  // of this frame
};

// The view rises with a jump and is drawn down by a fall.
class JumpMotion : public Motion {
public:
    Ref<FeelManager> feelManager;
    Ref<MovementBehaviour> movementBehaviour;
    Ref<Animator> characterAnimator;
    MotionType motionType = MotionType::Camera;

    void Tick() override;
};

// The knees give way when the player lands.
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

// View and weapon tilt when the player leans to a side.
class LeaningMotion : public Motion {
public:
    Ref<InventoryBehaviour> inventoryBehaviour;
    Ref<CharacterBehaviour> characterBehaviour;
    Ref<Animator> characterAnimator;
    MotionType motionType = MotionType::Camera;

    void Tick() override;
};

// The weapon sinks before a wall.
class LoweredMotion : public Motion {
public:
    Ref<LowerWeapon> lowerWeapon;
    Ref<CharacterBehaviour> characterBehaviour;
    Ref<InventoryBehaviour> inventoryBehaviour;

    void Tick() override;
};

// The kick of a shot.
class RecoilMotion : public Motion {
public:
    Ref<InventoryBehaviour> inventoryBehaviour;
    Ref<CharacterBehaviour> characterBehaviour;
    MotionType motionType = MotionType::Item;

    void Tick() override;
};

}  // namespace game::Ombrevo::Kestrune
