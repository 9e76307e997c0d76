#include "economy/events/FallingCrate.h"

#include "engine/base/Clock.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

void FallingCrate::Start() {
    _rigidbody->SetKinematic(true);
    _rigidbody->SetUsesGravity(false);
}

void FallingCrate::Update() {
    if (_landed) return;
    constexpr float above = 0.5f, near = 0.1f;  // metres
    const float fall = _fallingSpeed * Time().Delta();
    const Vector3 place = transform.Position();
    const auto ground = Physics().Raycast({place + Vector3::Up * above, Vector3::Down}, above + near + fall,
                                          QueryLayers, Triggers::Ignore);
    if (!ground) return transform.SetPosition(place + Vector3::Down * fall);
    transform.SetPosition(ground.point);
    _landed = true;
    _parachute->SetActive(false);
    OnLanded();
}

}  // namespace game
