#include "player/MoveJoystick.h"

namespace game {

void MoveJoystick::Wake() {
    if (background) rest = background->AnchoredPosition();
}

void MoveJoystick::OnPointerDown(Pointer& pointer) {
    CanvasRect* area = GetComponent<CanvasRect>();
    middle = area->ScreenToLocal(pointer.position);
    if (background) {
        const Rect own = area->LocalRect();
        background->SetAnchoredPosition(middle - Vector2(own.x, own.y));
    }
    Set({});
}

void MoveJoystick::OnDrag(Pointer& pointer) {
    if (!Enabled()) return;  // the stick was disabled while the thumb was on it
    Set((GetComponent<CanvasRect>()->ScreenToLocal(pointer.position) - middle) / radius);
}

void MoveJoystick::Release() {
    Set({});
    if (background) background->SetAnchoredPosition(rest);
}

void MoveJoystick::OnDisable() {
    Release();
    OnScreenControl::OnDisable();
}

void MoveJoystick::Set(Vector2 newDirection) {
    direction = Vector2::ClampLength(newDirection, 1);
    if (handle) handle->SetAnchoredPosition(direction * radius);
    Send(direction);
}

}  // namespace game
