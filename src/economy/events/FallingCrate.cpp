/*
 * Lowers a crate by script at a steady speed until a ray finds ground, then hands over once to
 * OnLanded of the subclass.
 */
#include "economy/events/FallingCrate.h"

#include "engine/base/Clock.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

void FallingCrate::Start() {
    _rigidbody->SetKinematic(true);
    _rigidbody->SetUsesGravity(false);
}

RaycastHit FallingCrate::GroundBelow(float depth) const {
    // Starting above the crate lets the ray find ground that is level with it.
    constexpr float above = 0.5f;  // metres
    return Physics().Raycast({transform.Position() + Vector3::Up * above, Vector3::Down}, above + depth, QueryLayers,
                             Triggers::Ignore);
}

void FallingCrate::Update() {
    if (_landed) return;
    const float fall = _fallingSpeed * Time().Delta();
    // Looks a little further than this frame's step: at 5 metres a second and 0.02 seconds the
    // step is 0.1 and the reach 0.2, so the crate can't pass through a floor between frames.
    const auto ground = GroundBelow(0.1f + fall);
    if (!ground) return transform.SetPosition(transform.Position() + Vector3::Down * fall);
    transform.SetPosition(ground.point);
    _landed = true;
    _parachute->SetActive(false);
    OnLanded();
}

}  // namespace game
