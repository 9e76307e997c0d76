#pragma once

#include "core/Singleton.h"
#include "player/MoveJoystick.h"

namespace game {

// Reads the stick on the screen for whatever the player drives.
class TanksControlls : public NewestSingleton<TanksControlls> {
public:
    Ref<MoveJoystick> joystick;
    float VerticalValue = 0, HorizontalValue = 0;

    void Update() override {
        if (!joystick) return;
        VerticalValue = joystick->Vertical();
        HorizontalValue = joystick->Horizontal();
    }
};

}  // namespace game
