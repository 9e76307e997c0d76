#pragma once

#include "engine/base/Component.h"

namespace game {

// Shuttles between two points below its parent, in a room at the same time for all.
class MoveRB : public Component {
public:
    Vector3 StartPosition, EndPosition;
    float Speed = 10;  // metres a second
    bool UseRBMovePosition = false;
    void Start() override;
    void PhysicsStep() override;

private:
    Vector3 NextPlace(const Body* body);
    Vector3 PlaceInRoom() const;

    Vector3 start, end, target;  // in the world
};

}  // namespace game
