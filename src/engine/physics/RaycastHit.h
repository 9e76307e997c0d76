#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace engine {

// What a ray or a swept sphere ran into. Reads as false when it hit nothing.
struct RaycastHit {
    Ref<Collider> collider;
    Ref<Body> body;  // absent for still scenery
    Vector3 point;
    Vector3 normal;
    float distance = 0;

    explicit operator bool() const { return bool(collider); }
    // The object of the body if there is one, else the collider's.
    GameObject& Object() const;
};

}  // namespace engine
