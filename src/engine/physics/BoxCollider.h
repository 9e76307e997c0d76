#pragma once

#include "engine/physics/Collider.h"

namespace engine {

class BoxCollider : public Collider {
public:
    Vector3 Center() const { return center; }  // in the object's own coordinates, like the size
    void SetCenter(Vector3 newCenter);
    Vector3 Size() const { return size; }
    void SetSize(Vector3 newSize);

protected:
    detail::Solid MakeSolid(const Place& place, bool hull) const override;

private:
    Vector3 center;
    Vector3 size = Vector3::One;
};

}  // namespace engine
