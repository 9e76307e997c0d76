#pragma once

#include "player/FireButtonPressedState.h"
#include "player/MoveJoystick.h"

namespace game {

// Hands everything that the player does on the screen and the keyboard to his character.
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
