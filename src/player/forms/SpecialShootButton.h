#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "weapons/FireButtonPressedState.h"

namespace game {

class LookJoystick;

// The button of a monster's special attack. Like the fire button it follows the finger, which also looks round. The
// weapons read Pressed().
class SpecialShootButton : public Component, public HandlesPress {
public:
    Ref<LookJoystick> _lookJoystick;  // if not set: the one that contains the button
    Ref<Image> _icon;
    Event<FireButtonPressedState> OnAction;

    bool Pressed() const { return _pressed; }
    void Show(SpriteRef icon);
    void Hide() { gameObject.SetActive(false); }
    void SetActivateBotsOnClick(bool on) { _activateBotsOnClick = on; }  // whether a press wakes all actors
    void CancelAim();
    // Sets the place to which the button returns after a press.
    void SetDefaultPosition(Vector2 position) { _defaultPosition = position; }
    CanvasRect& ShootRectTransform() const { return *GetComponent<CanvasRect>(); }

    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;
    void Wake() override;
    void OnEnable() override { CancelPress(); }
    void OnDisable() override { CancelPress(); }
    void PhysicsStep() override;

private:
    void CancelPress();

    Vector2 _defaultPosition;
    int pointerId = 0;
    bool _pressed = false;
    bool _activateBotsOnClick = false;
};

}  // namespace game
