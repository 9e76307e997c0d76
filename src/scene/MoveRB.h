#pragma once

#include "engine/base/Component.h"

namespace game {

// Moves its object to and fro between two points, which are given in its parent's space. In a room it is at the same
// place on all devices.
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

    Vector3 start, end, target;  // in world space
};

}  // namespace game
