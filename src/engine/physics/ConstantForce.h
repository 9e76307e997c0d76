#pragma once

#include "engine/base/Component.h"

namespace engine {

// Pushes and turns the body on its object in every physics step.
class ConstantForce : public Component {
public:
    Vector3 force;           // newtons, in the world
    Vector3 relativeForce;   // in the object's own directions
    Vector3 torque;          // newton metres, in the world
    Vector3 relativeTorque;  // in the object's own directions

    void PhysicsStep() override;
};

}  // namespace engine
