/*
 * Notes whether a pointer is over the button, after Button's own handling.
 */
#include "core/CustomButton.h"

namespace game {

void CustomButton::OnPointerEnter(Pointer& pointer) {
    Button::OnPointerEnter(pointer);
    inside = true;
}

void CustomButton::OnPointerExit(Pointer& pointer) {
    Button::OnPointerExit(pointer);
    inside = false;
}

}  // namespace game
