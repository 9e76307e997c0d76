#include "engine/physics/CapsuleCollider.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Solid.h"

namespace engine {

void CapsuleCollider::SetCenter(Vector3 newCenter) {
    center = newCenter;
    ShapeChanged();
}

void CapsuleCollider::SetRadius(float newRadius) {
    radius = newRadius;
    ShapeChanged();
}

void CapsuleCollider::SetHeight(float newHeight) {
    height = newHeight;
    ShapeChanged();
}

void CapsuleCollider::SetAxis(int newAxis) {
    axis = std::clamp(newAxis, 0, 2);
    ShapeChanged();
}

detail::Solid CapsuleCollider::MakeSolid(const Place& place, bool) const {
    const Vector3& scale = place.scale;
    const Quaternion lying = axis == 0   ? Quaternion::AngleAxis(-90, Vector3::Forward)
                             : axis == 2 ? Quaternion::AngleAxis(90, Vector3::Right)
                                         : Quaternion::Identity;
    detail::Solid solid;
    solid.kind = detail::Solid::Kind::Capsule;
    solid.pose = place.pose * Pose{Vector3::Scale(center, scale), lying};
    solid.radius = std::abs(radius) * std::max(std::abs(scale[(axis + 1) % 3]), std::abs(scale[(axis + 2) % 3]));
    solid.length = std::max(0.0f, std::abs(height * scale[axis]) / 2 - solid.radius);
    return solid;
}

}  // namespace engine
