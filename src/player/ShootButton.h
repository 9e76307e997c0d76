#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Pointer.h"
#include "player/FireButtonPressedState.h"
#include "player/LookJoystick.h"

namespace game {

// The fire button on the screen. The finger that presses it also looks round, and the button follows it. The button of
// the gravity gun is one too.
class ShootButton : public Component, public HandlesPress {
public:
    static ShootButton* Instance() { return instance->Get(); }  // the one with the tag "ShootButton"
    static inline Static<Event<FireButtonPressedState>> OnAction;

    Ref<LookJoystick> _lookJoystick;  // at first the one below the button

    bool IsPressed() const { return _pressed; }
    CanvasRect& ShootRectTransform() const { return *GetComponent<CanvasRect>(); }
    void SetDefaultPosition(Vector2 position) { _defaultPosition = position; }  // where it returns to

    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;
    void CancellPress();
    void Show();
    void Hide();
    static void TryActivateEnemies();  // the first shot wakes them

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override { CancellPress(); }
    void PhysicsStep() override;

protected:
    // A plain fire button is no gravity button. The other one does these at the moments of a press.
    virtual bool IsGravyButton() const { return false; }
    virtual void OnDown() {}
    virtual void OnButton(bool /*pressed*/) {}

private:
    static constexpr float followDistance = 200;  // pixels
    static bool GunHoldsSomething();

    static inline Static<Ref<ShootButton>> instance;

    Vector2 _defaultPosition;
    int pointerId = 0;
    bool _pressed = false;
    bool liftedWhileHolding = false;  // the press ends when the gravity gun lets go of what it holds
};

}  // namespace game
