#pragma once

#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace engine {

class CharacterController;

struct ContactPoint {
    Vector3 point;
    Vector3 normal;  // from the other's surface towards the own one
};

// Two solid colliders touch, seen from the side of the component that is told: its object carries the own collider or
// the body of it.
struct Collision {
    Ref<Collider> ownCollider, collider;
    Ref<Body> ownBody, body;   // body: the other's, absent for still scenery
    Vector3 relativeVelocity;  // of the other against the own side, before the contact changed it
    Vector3 impulse;           // newton seconds that the own side got in this step
    std::vector<ContactPoint> contacts;

    // The other's object: that of its body, else that of its collider.
    GameObject& Object() const;
};

// A moving character controller ran into a collider.
struct ControllerHit {
    Ref<CharacterController> controller;
    Ref<Collider> collider;
    Ref<Body> body;  // absent for still scenery
    Vector3 point;
    Vector3 normal;
    Vector3 moveDirection;
    float moveLength = 0;  // that it was going when it hit
};

}  // namespace engine
