#pragma once

#include "engine/input/OnScreenControl.h"
#include "engine/ui/Pointer.h"

namespace game {

// Works a control of an input device for as long as any finger presses it, and the tank controls too.
class OnScreenButtonCustom : public OnScreenControl, public HandlesPress {
public:
    float dir = 0;  // vertical value of the tank controls while it is pressed

    bool Pressed() const { return pressed; }
    void OnPointerDown(Pointer&) override;
    void OnPointerUp(Pointer&) override { Update(); }
    void Disable();

    void Update() override;

private:
    bool pressed = false;
};

}  // namespace game
