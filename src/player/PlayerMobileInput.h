#pragma once

#include "player/MoveJoystick.h"
#include "weapons/FireButtonPressedState.h"

namespace game {

// Tells the player's body what he does with the sticks, the fire button and the keys for walking.
class PlayerMobileInput : public Component {
public:
    Ref<MoveJoystick> joystick;

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    void OnLook(Vector2 delta);
    void OnFire(FireButtonPressedState state);
};

}  // namespace game
