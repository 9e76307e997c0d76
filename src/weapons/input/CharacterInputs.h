#pragma once

#include "engine/anim/Animator.h"
#include "engine/base/Component.h"
#include "engine/input/InputActions.h"

// Components that pass the player's controls on to his movement, his stance and the laser of his weapon.
namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;
class InventoryBehaviour;
class LaserBehaviour;
class MovementBehaviour;

class CrouchingInput : public Component {
public:
    Ref<CharacterBehaviour> characterBehaviour;
    Ref<MovementBehaviour> movementBehaviour;
    bool holdToCrouch = false;  // false: one press crouches and the next one stands up

    void Crouch(const ActionContext& context);

    void Update() override;

private:
    bool holding = false;
};

class LeaningInput : public Component {
public:
    Ref<CharacterBehaviour> characterBehaviour;
    Ref<Animator> characterAnimator;

    void Lean(const ActionContext& context);  // the context's axis runs from -1 to 1

    void Update() override;

private:
    float leaningInput = 0;
};

// Switches the weapon's laser on and off. Lasers with turnOffWhileAiming or turnOffWhileRunning are hidden while the
// player aims or runs.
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
