#pragma once

#include "engine/base/Component.h"

namespace game {

// Brings the sniper rifle of a room up to the eye while its button is held.
class SniperScopeController : public Component {
public:
    Ref<Transform> weaponTransform;
    Ref<Transform> scopePivot;  // where it is at the eye

    // After half a second it is there. Without `active` it is back at once.
    void SwitchActive(bool active, float heldSeconds);

    void Wake() override;

private:
    Vector3 defaultPosition;
};

}  // namespace game
