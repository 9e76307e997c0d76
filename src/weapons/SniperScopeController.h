#pragma once

#include "engine/base/Component.h"

namespace game {

// Moves the sniper rifle of a room to the player's eye while the aim button is held.
class SniperScopeController : public Component {
public:
    Ref<Transform> weaponTransform;
    Ref<Transform> scopePivot;  // position of the rifle at the eye

    // The rifle reaches the eye when `heldSeconds` is half a second. If `active` is false, it is back at once.
    void SwitchActive(bool active, float heldSeconds);

    void Wake() override;

private:
    Vector3 defaultPosition;
};

}  // namespace game
