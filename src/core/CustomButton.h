#pragma once

// No scene of the game has this button.

#include "engine/ui/Button.h"

namespace game {

// A button that can be asked whether it is held and whether a pointer is over it.
class CustomButton : public Button {
public:
    bool IsPointerInside() const { return inside; }
    bool Pressed() const { return IsActiveAndEnabled() && IsInteractable() && IsPressed(); }

    void OnPointerEnter(Pointer& pointer) override;
    void OnPointerExit(Pointer& pointer) override;

private:
    bool inside = false;
};

}  // namespace game
