#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/math/Vector.h"
#include "engine/ui/CanvasRect.h"

namespace game {

class LookJoystick;
class MoveJoystick;
class ShootButton;

// Joins all controls of a player who flies a craft: keys, mouse, fingers and gamepads. The craft listens to the two
// events, which are raised in every physics step.
class FlyGameController : public NewestSingleton<FlyGameController> {
public:
    Ref<MoveJoystick> joystick;
    Ref<CanvasRect> crosshair;
    Ref<game::LookJoystick> lookJoystick;
    Ref<game::ShootButton> ShootButton;
    Ref<GameObject> nitroButton, rollLeftButton, rollRightButton;
    bool nitro = false;  // the player holds the boost

    Event<Vector3> OnLook;        // x to the right, y up, z rolls; canvas units since the last step
    Event<Vector3, bool> OnMove;  // x to the right, y forward; true with the boost

    void ShowShootButton(bool on);
    bool IsShooting() const;

    void Start() override;
    void Update() override;
    void PhysicsStep() override;
    void OnDisable() override;

private:
    Vector2 ReadPad();

    Vector2 looked;   // look input since the last physics step, in canvas units
    Vector2 padMove;  // left stick of the gamepads
    bool padBoosts = false, padShoots = false;
};

}  // namespace game
