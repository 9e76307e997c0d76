#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/math/Vector.h"
#include "engine/ui/CanvasRect.h"

namespace game {

class LookJoystick;
class MoveJoystick;
class ShootButton;

// Where the controls of whoever flies a craft come together: keys, mouse, fingers and pads. The craft that he flies
// listens to the two events, which are raised in every physics step.
class FlyGameController : public NewestSingleton<FlyGameController> {
public:
    Ref<MoveJoystick> joystick;
    Ref<CanvasRect> crosshair;
    Ref<game::LookJoystick> lookJoystick;
    Ref<game::ShootButton> ShootButton;
    Ref<GameObject> nitroButton;
    int rotateValue = 0;  // to which side he rolls: -1, 0, 1
    bool nitro = false;   // the boost is held

    Event<Vector3> OnLook;        // x to the right, y up, z rolls; canvas units since the last step
    Event<Vector3, bool> OnMove;  // x to the right, y forward; with the boost

    void Rotate(int value) { rotateValue = value; }
    void ShowShootButton(bool on);
    bool IsShooting() const;

    void Start() override;
    void Update() override;
    void PhysicsStep() override;
    void OnDisable() override;

private:
    Vector2 ReadPad();

    Vector2 looked;   // since the last physics step
    Vector2 padMove;  // its left stick
    bool padBoosts = false, padShoots = false;
};

}  // namespace game
