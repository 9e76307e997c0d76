#include "player/MoveJoystick.h"

namespace game {

void MoveJoystick::Wake() {
    if (background) rest = background->AnchoredPosition();
}

void MoveJoystick::OnPointerDown(Pointer& pointer) {
    CanvasRect* area = GetComponent<CanvasRect>();
    const Vector2 place = area->ScreenToLocal(pointer.position);
    if (background && fingers.empty()) {
        const Rect own = area->LocalRect();
        background->SetAnchoredPosition(place - Vector2(own.x, own.y));
    }
    fingers[pointer.id] = {place, place};
    Push();
}

void MoveJoystick::OnDrag(Pointer& pointer) {
    const auto finger = fingers.find(pointer.id);
    if (finger == fingers.end()) return;
    finger->second.now = GetComponent<CanvasRect>()->ScreenToLocal(pointer.position);
    Push();
}

void MoveJoystick::OnPointerUp(Pointer& pointer) {
    fingers.erase(pointer.id);
    fingers.empty() ? Release() : Push();
}

void MoveJoystick::Push() {
    if (!IsActiveAndEnabled()) return;  // the stick may be hidden while the thumb is on it
    Vector2 way;
    for (const auto& [id, finger] : fingers) way += finger.now - finger.start;
    Set(way / radius);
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
