#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Pointer.h"
#include "player/LookJoystick.h"
#include "weapons/FireButtonPressedState.h"
#include "weapons/HandTool.h"

namespace game {

// Whether a fire button of a room aims before it shoots.
enum class AimStatus { Off, On };

// The fire button on the screen. The finger that presses it also looks round, and the button follows the finger. The
// button of the gravity gun is derived from it. In a room a second button, for quick shots, aims first
// (ShootButton.Aim.cpp).
class ShootButton : public SingletonHolder<ShootButton>, public HandlesPress {
public:
    static inline Static<Event<FireButtonPressedState>> OnAction;

    Ref<LookJoystick> _lookJoystick;  // if not set: the one that contains the button
    AimStatus _aimType = AimStatus::Off;
    Ref<GameObject> aimButton;  // the button for quick shots
    Ref<CanvasRect> _aimShootButton;
    Ref<GameObject> _aimCloseButton;
    bool AimActive = false;

    bool IsPressed() const { return _pressed; }
    CanvasRect& ShootRectTransform() const { return *GetComponent<CanvasRect>(); }
    // Sets the place to which the button returns after a press.
    void SetDefaultPosition(Vector2 position) { _defaultPosition = position; }

    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;
    void CancellPress();
    void Show();
    void Hide();
    static void TryActivateEnemies();  // wakes the actors, unless the player holds a tool
    static void ActivateEnemies();     // wakes the actors, whatever the player holds

    static bool CanAim();  // whether the gun in hand can aim
    void StartQuickShot();
    void StopQuickShot();  // a sniper rifle that is aimed fires now
    void CancelAim();

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void PhysicsStep() override;
    void LateUpdate() override;

protected:
    // Overridden by the button of the gravity gun. OnDown is called when a press begins, OnButton in every physics
    // step.
    virtual bool IsGravyButton() const { return false; }
    virtual void OnDown() {}
    virtual void OnButton(bool /*pressed*/) {}

private:
    static constexpr float followDistance = 200;  // pixels
    static constexpr int nobody = -1;  // `pointerId` while no finger is on this button, as during a quick shot
    static bool GunHoldsSomething();
    void Lift();
    void FollowTool(HandTool tool);

    Routine Press();
    Routine PressSniper();
    void CheckIfNeedAim();

    Vector2 _defaultPosition;
    int pointerId = nobody;
    bool _pressed = false;
    bool wasFelt = false, liftsLater = false;  // make a click between two physics steps fire all the same
    bool _aimShotUsing = false;                // a quick shot is under way
    bool _pointerUpAction = false;             // the quick shot button was released
    bool liftedWhileHolding = false;           // the press ends when the gravity gun lets go of what it holds
};

}  // namespace game
