#pragma once

#include "player/MoveJoystick.h"
#include "weapons/FireButtonPressedState.h"

namespace game {

// Passes the player's use of the sticks, the fire button and the keys for walking to the player's body.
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
