#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Pointer.h"
#include "player/LookJoystick.h"
#include "weapons/FireButtonPressedState.h"

namespace game {

// Whether a fire button of a room aims before it shoots.
enum class AimStatus { Off, On };

// The fire button on the screen. The finger that presses it also looks round, and the button follows it. The button of
// the gravity gun is one too. In a room a second one, for quick shots, aims first (ShootButton.Aim.cpp).
class ShootButton : public SingletonHolder<ShootButton>, public HandlesPress {
public:
    static inline Static<Event<FireButtonPressedState>> OnAction;

    Ref<LookJoystick> _lookJoystick;  // at first the one below the button
    AimStatus _aimType = AimStatus::Off;
    Ref<GameObject> aimButton;  // for quick shots
    Ref<CanvasRect> _aimShootButton;
    Ref<GameObject> _aimCloseButton;
    bool AimActive = false;

    bool IsPressed() const { return _pressed; }
    CanvasRect& ShootRectTransform() const { return *GetComponent<CanvasRect>(); }
    void SetDefaultPosition(Vector2 position) { _defaultPosition = position; }  // where it returns to

    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;
    void CancellPress();
    void Show();
    void Hide();
    static void TryActivateEnemies();  // the first shot wakes them
    static void ActivateEnemies();     // whatever the player holds

    static bool CanAim();  // with the gun in hand
    void StartQuickShot();
    void StopQuickShot();  // a sniper rifle that is at the eye fires now
    void CancelAim();

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void PhysicsStep() override;
    void LateUpdate() override;

protected:
    // A plain fire button is no gravity button. The other one does these at the moments of a press.
    virtual bool IsGravyButton() const { return false; }
    virtual void OnDown() {}
    virtual void OnButton(bool /*pressed*/) {}

private:
    static constexpr float followDistance = 200;  // pixels
    static constexpr int nobody = -1;             // a quick shot has no finger on this button
    static bool GunHoldsSomething();
    void Lift();

    Routine Press();
    Routine PressSniper();
    void CheckIfNeedAim();

    Vector2 _defaultPosition;
    int pointerId = nobody;
    bool _pressed = false;
    bool wasFelt = false, liftsLater = false;  // a click between two physics steps fires all the same
    bool _aimShotUsing = false;                // a quick shot is under way
    bool _pointerUpAction = false;             // its button was let go
    bool liftedWhileHolding = false;           // the press ends when the gravity gun lets go of what it holds
};

}  // namespace game
