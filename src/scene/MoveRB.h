#pragma once

#include "engine/base/Component.h"

namespace game {

// Shuttles between two points below its parent.
class MoveRB : public Component {
public:
    Vector3 StartPosition, EndPosition;
    float Speed = 10;  // metres a second
    bool UseRBMovePosition = false;
    void Start() override;
    void PhysicsStep() override;

private:
    Vector3 start, end, target;  // in the world
};

}  // namespace game
