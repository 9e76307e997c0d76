#pragma once

#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace engine {

class CharacterController;

struct ContactPoint {
    Vector3 point;
    Vector3 normal;  // from the other collider's surface towards the own one
};

// A contact between two solid colliders, as a component on one side is told about it. "Own" is the side of that
// component: its object has the collider, or the body to which the collider belongs.
struct Collision {
    Ref<Collider> ownCollider, collider;
    Ref<Body> ownBody, body;   // body: the other side's; null for still scenery
    Vector3 relativeVelocity;  // velocity of the other side against the own one, before the contact changed it
    Vector3 impulse;           // newton seconds that the own side got in this step
    std::vector<ContactPoint> contacts;

    // The other side's object: that of its body, or of its collider if it has no body.
    GameObject& Object() const;
};

// A moving character controller ran into a collider.
struct ControllerHit {
    Ref<CharacterController> controller;
    Ref<Collider> collider;
    Ref<Body> body;  // null for still scenery
    Vector3 point;
    Vector3 normal;
    Vector3 moveDirection;
    float moveLength = 0;  // metres that the controller was to go when it hit
};

}  // namespace engine
