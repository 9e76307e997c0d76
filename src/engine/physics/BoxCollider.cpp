#include "engine/physics/BoxCollider.h"

#include <cmath>

#include "engine/physics/Solid.h"

namespace engine {

void BoxCollider::SetCenter(Vector3 newCenter) {
    center = newCenter;
    ShapeChanged();
}

void BoxCollider::SetSize(Vector3 newSize) {
    size = newSize;
    ShapeChanged();
}

detail::Solid BoxCollider::MakeSolid(const Place& place, bool) const {
    const Vector3 full = Vector3::Scale(size, place.scale);
    detail::Solid solid;
    solid.kind = detail::Solid::Kind::Box;
    solid.pose = place.pose * Pose{Vector3::Scale(center, place.scale), {}};
    solid.size = Vector3(std::abs(full.x), std::abs(full.y), std::abs(full.z)) * 0.5f;
    return solid;
}

}  // namespace engine
