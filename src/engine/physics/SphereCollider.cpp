#include "engine/physics/SphereCollider.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Solid.h"

namespace engine {

void SphereCollider::SetCenter(Vector3 newCenter) {
    center = newCenter;
    ShapeChanged();
}

void SphereCollider::SetRadius(float newRadius) {
    radius = newRadius;
    ShapeChanged();
}

detail::Solid SphereCollider::MakeSolid(const Place& place, bool) const {
    const Vector3& scale = place.scale;
    detail::Solid solid;
    solid.kind = detail::Solid::Kind::Sphere;
    solid.pose = place.pose * Pose{Vector3::Scale(center, scale), {}};
    solid.radius = std::abs(radius) * std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
    return solid;
}

}  // namespace engine
