#include "online/building/KitMath.h"

#include <algorithm>
#include <cmath>

#include "engine/render/MeshRenderer.h"

namespace game::BrevaltCOnline {

Bounds MathExtension::GetWorldBounds(const Transform& transform, const Bounds& local) {
    return {transform.TransformPoint(local.center), Vector3::Scale(local.extents, transform.LocalScale())};
}

Bounds MathExtension::GetBounds(GameObject& object, const std::vector<Ref<Renderer>>& ignored) {
    Transform& transform = object.GetTransform();
    const Quaternion rotation = transform.Rotation();
    const Vector3 scale = transform.LocalScale(), place = transform.Position();
    transform.SetRotation(Quaternion::Identity);
    transform.SetLocalScale(Vector3::One);
    Bounds bounds{place, {}};
    for (Renderer* renderer : transform.GetComponentsInChildren<MeshRenderer>())
        if (std::ranges::find(ignored, renderer, &Ref<Renderer>::Get) == ignored.end())
            bounds.Encapsulate(renderer->GetBounds());
    transform.SetRotation(rotation);
    transform.SetLocalScale(scale);
    return {bounds.center - place, bounds.extents};
}

Vector3 MathExtension::Grid(float gridSize, float gridOffset, Vector3 position) {
    for (int i = 0; i < 3; ++i)
        position[i] = std::nearbyint((position[i] - gridOffset) / gridSize) * gridSize + gridOffset;
    return position;
}

Vector3 MathExtension::Clamp(Vector3 value, Vector3 low, Vector3 high) {
    return Vector3::Max(low, Vector3::Min(high, value));
}

}  // namespace game::BrevaltCOnline
