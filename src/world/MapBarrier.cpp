#include "world/MapBarrier.h"

#include "core/Layers.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/HingeJoint.h"

namespace game {

// Doors hang still from the first step on. Otherwise a town would work on hundreds of them while it opens.
void MapBarrier::Start() {
    const auto* hinge = GetComponent<HingeJoint>();
    const bool isDoor = hinge && hinge->axis == Vector3::Up && !hinge->ConnectedBody() && !hinge->useMotor;
    if (isDoor) StartRoutine(HangStill());
}

Routine MapBarrier::HangStill() {
    co_await NextPhysicsStep();
    auto* body = GetComponent<Body>();
    constexpr float still = 0.01f;  // metres a second; a door that is stuck in the floor is pushed out faster
    if (body && body->Velocity().Length() < still) body->Sleep();
}

bool BarsWay(const Collider& thing) {
    return thing.Layer() == Layer::GravyGunObject &&
           (thing.Tag() == "Buildings" || thing.GetComponentInParent<MapBarrier>());
}

}  // namespace game
