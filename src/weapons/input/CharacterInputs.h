#pragma once

#include "engine/anim/Animator.h"
#include "engine/base/Component.h"
#include "engine/input/InputActions.h"

// Turns actions of the player's controls into requests to his movement, his stance and the laser of his weapon.
namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;
class InventoryBehaviour;
class LaserBehaviour;
class MovementBehaviour;

class CrouchingInput : public Component {
public:
    Ref<CharacterBehaviour> characterBehaviour;
    Ref<MovementBehaviour> movementBehaviour;
    bool holdToCrouch = false;  // instead of pressing once for down and once for up

    void Crouch(const ActionContext& context);

    void Update() override;

private:
    bool holding = false;
};

class LeaningInput : public Component {
public:
    Ref<CharacterBehaviour> characterBehaviour;
    Ref<Animator> characterAnimator;

    void Lean(const ActionContext& context);  // an axis, -1 to 1

    void Update() override;

private:
    float leaningInput = 0;
};

// The laser goes off while the player aims or runs, if it is one that does.
class LaserToggleInput : public Component {
public:
    Ref<Animator> animator;
    Ref<InventoryBehaviour> inventoryBehaviour;

    void Input(const ActionContext& context);
    void Toggle();

    void Update() override;

private:
    Ref<LaserBehaviour> laserBehaviour;
    bool wasAiming = false, wasRunning = false;
};

}  // namespace game::Ombrevo::Kestrune
