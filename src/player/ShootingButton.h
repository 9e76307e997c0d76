#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/ui/Pointer.h"

namespace game {

// The fire button of the simple character, who shoots for as long as it is held.
class ShootingButton : public Component, public HandlesPress {
public:
    static inline Static<Event<bool, Pointer*>> OnShotDown;  // true: pressed, false: released

    bool isButtonHeld = false;

    void OnPointerDown(Pointer& pointer) override { Hold(true, pointer); }
    void OnPointerUp(Pointer& pointer) override { Hold(false, pointer); }
    void Update() override;

private:
    void Hold(bool on, Pointer& pointer);
};

}  // namespace game
