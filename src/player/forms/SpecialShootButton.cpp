#include "player/forms/SpecialShootButton.h"

#include "catalogue/IGravityGun.h"
#include "engine/ui/CanvasSystem.h"
#include "player/LocalPlayer.h"
#include "player/LookJoystick.h"
#include "player/ShootButton.h"

namespace game {

void SpecialShootButton::Wake() {
    _defaultPosition = ShootRectTransform().AnchoredPosition();
    if (!_lookJoystick) _lookJoystick = Ref<LookJoystick>(GetComponentInParent<LookJoystick>(true));
}

void SpecialShootButton::Show(SpriteRef icon) {
    if (icon && _icon) _icon->sprite = std::move(icon);
    gameObject.SetActive(true);
}

void SpecialShootButton::OnPointerDown(Pointer& pointer) {
    const LocalPlayer* player = LocalPlayer::Instance();
    if (const IGravityGun* gun = player ? player->GravityGun() : nullptr; gun && gun->HoldsThing()) return;
    if (_lookJoystick) _lookJoystick->OnPointerDown(pointer);
    _pressed = true;
    pointerId = pointer.id;
    if (_activateBotsOnClick) ShootButton::ActivateEnemies();
    OnAction(FireButtonPressedState::Begin);
}

void SpecialShootButton::OnPointerUp(Pointer& pointer) {
    if (_lookJoystick) _lookJoystick->OnPointerUp(pointer);
    if (!_pressed || Canvases().IsPressed(gameObject)) return;  // hidden meanwhile, or held by another finger
    CancelPress();
    OnAction(FireButtonPressedState::Cancel);
}

void SpecialShootButton::PhysicsStep() {
    if (!_pressed) return;
    const Pointer* pointer = Canvases().FindPointer(pointerId);
    if (pointer && Vector2::Distance(pointer->position, Vector2(transform.Position())) < 200)
        transform.SetPosition(Vector3(pointer->position));
    OnAction(FireButtonPressedState::Press);
}

void SpecialShootButton::CancelAim() {
    StopAllRoutines();
    _pressed = false;
}

void SpecialShootButton::CancelPress() {
    CancelAim();
    ShootRectTransform().SetAnchoredPosition(_defaultPosition);
}

}  // namespace game
