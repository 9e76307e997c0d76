#pragma once

#include "core/Singleton.h"
#include "player/MoveJoystick.h"

namespace game {

// Reads the stick on the screen for whatever the player drives. Other controls write the two values as well, so it does
// so only while the stick is held, and once when it is let go.
class TanksControlls : public NewestSingleton<TanksControlls> {
public:
    Ref<MoveJoystick> joystick;
    float VerticalValue = 0, HorizontalValue = 0;

    void Update() override {
        const bool isHeld = joystick && joystick->Direction() != Vector2::Zero;
        if (!isHeld && !std::exchange(wasHeld, isHeld)) return;
        wasHeld = isHeld;
        VerticalValue = isHeld ? joystick->Vertical() : 0;
        HorizontalValue = isHeld ? joystick->Horizontal() : 0;
    }

private:
    bool wasHeld = false;
};

}  // namespace game
