#pragma once

#include "engine/anim/Animator.h"
#include "engine/base/Component.h"
#include "engine/input/InputActions.h"

namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;
class InventoryBehaviour;
class WallAvoidance;

// Lowers the weapon in front of a wall, or when the player presses the key for it.
class LowerWeapon : public Component {
public:
    Ref<Animator> characterAnimator;
    Ref<WallAvoidance> wallAvoidance;
    Ref<InventoryBehaviour> inventoryBehaviour;
    Ref<CharacterBehaviour> characterBehaviour;
    bool stopWhileFiring = true;

    bool IsLowered() const { return lowered; }
    void Lower(const ActionContext& context);

    void Update() override;

private:
    bool lowered = false;
    bool loweredPressed = false;
};

}  // namespace game::Ombrevo::Kestrune
