#pragma once

#include "engine/input/OnScreenControl.h"
#include "engine/ui/Pointer.h"

namespace game {

// Works a control of an input device for as long as it is pressed, and the tank controls too.
class OnScreenButtonCustom : public OnScreenControl, public HandlesPress {
public:
    float dir = 0;  // vertical value of the tank controls while it is pressed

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
