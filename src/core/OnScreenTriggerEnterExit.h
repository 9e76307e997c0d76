#pragma once

// No scene of the game has this component.

#include "engine/input/OnScreenControl.h"
#include "engine/ui/Pointer.h"

namespace game {

// An on-screen control that counts as pressed for as long as a pointer is over it.
class OnScreenTriggerEnterExit : public OnScreenControl, public HandlesHover {
public:
    void OnPointerEnter(Pointer&) override { Set(1); }
    void OnPointerExit(Pointer&) override { Set(0); }
    void Disable() { Set(0); }

private:
    void Set(float newValue);
    float value = 0;
};

}  // namespace game
