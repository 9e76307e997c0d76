#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "player/MoveJoystick.h"

namespace game {

// Reads the stick on the screen for whatever the player drives.
class TanksControlls : public Component {
public:
    static TanksControlls* Instance() { return instance->Get(); }

    Ref<MoveJoystick> joystick;
    float VerticalValue = 0, HorizontalValue = 0;

    void Wake() override { instance = Ref<TanksControlls>(this); }
    void Update() override {
        if (!joystick) return;
        VerticalValue = joystick->Vertical();
        HorizontalValue = joystick->Horizontal();
    }

private:
    static inline Static<Ref<TanksControlls>> instance;
};

}  // namespace game
