#include "engine/physics/ConstantForce.h"

#include "engine/physics/Body.h"

namespace engine {

void ConstantForce::PhysicsStep() {
    Body* body = GetComponent<Body>();
    if (!body) return;
    const Quaternion rotation = body->Rotation();
    const Vector3 push = force + rotation * relativeForce, turn = torque + rotation * relativeTorque;
    if (push.SqrLength() > 0) body->AddForce(push);
    if (turn.SqrLength() > 0) body->AddTorque(turn);
}

}  // namespace engine
