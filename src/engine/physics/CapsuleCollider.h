#pragma once

#include "engine/physics/Collider.h"

namespace engine {

// A cylinder with round ends.
class CapsuleCollider : public Collider {
public:
    Vector3 Center() const { return center; }  // in the object's own coordinates, like the sizes
    void SetCenter(Vector3 newCenter);
    float Radius() const { return radius; }
    void SetRadius(float newRadius);
    float Height() const { return height; }  // including the round ends
    void SetHeight(float newHeight);
    int Axis() const { return axis; }  // direction of its length: 0 right, 1 up, 2 forward
    void SetAxis(int newAxis);

protected:
    detail::Solid MakeSolid(const Place& place, bool hull) const override;

private:
    Vector3 center;
    float radius = 0.5f;
    float height = 2;
    int axis = 1;
};

}  // namespace engine
