#pragma once

#include "engine/input/OnScreenControl.h"
#include "engine/ui/Pointer.h"

namespace game {

// Drives a control of an input device for as long as it is pressed, and the tank controls with it.
class OnScreenButtonCustom : public OnScreenControl, public HandlesPress {
public:
    float dir = 0;  // what the tank controls read meanwhile

    bool Pressed() const { return pressed; }
    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer&) override { Disable(); }
    void Disable();

    void Update() override;

private:
    bool pressed = false;
    int pointerId = 0;
};

}  // namespace game
