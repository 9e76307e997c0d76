#pragma once

#include "engine/physics/Collider.h"

namespace engine {

// A ball. It stays round on an unevenly scaled object: the largest scale counts.
class SphereCollider : public Collider {
public:
    Vector3 Center() const { return center; }  // in the object's own coordinates, like the radius
    void SetCenter(Vector3 newCenter);
    float Radius() const { return radius; }
    void SetRadius(float newRadius);

protected:
    detail::Solid MakeSolid(const Place& place, bool hull) const override;

private:
    Vector3 center;
    float radius = 0.5f;
};

}  // namespace engine
