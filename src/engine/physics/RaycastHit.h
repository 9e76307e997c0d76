#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace engine {

// The result of a ray or a swept sphere. Reads as false when nothing was hit.
struct RaycastHit {
    Ref<Collider> collider;
    Ref<Body> body;  // null for still scenery
    Vector3 point;
    Vector3 normal;
    float distance = 0;

    explicit operator bool() const { return bool(collider); }
    // The object of the body if there is one, otherwise the collider's.
    GameObject& Object() const;
};

}  // namespace engine
