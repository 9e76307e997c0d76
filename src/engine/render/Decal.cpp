#include "engine/render/Decal.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Transform.h"
#include "engine/render/Frustum.h"
#include "engine/render/LineBand.h"

namespace engine {

Decal::Decal() { materials = {PlainMaterial()}; }

Bounds Decal::GetBounds() const { return Transformed({Vector3::Zero, Vector3(size / 2)}, transform.LocalToWorld()); }

// Draws two uneven discs on top of each other, so that the mark is thinner along its rim.
void Decal::Collect(DrawList& list) {
    if (materials.empty()) return;
    const Vector3 normal = -transform.Forward();
    const Matrix4& place = transform.LocalToWorld();
    Color half = color;
    half.a = 1 - std::sqrt(1 - std::min(color.a, 1.0f));
    constexpr int count = 16;
    std::vector<DrawVertex>& triangles = list.Triangles(materials[0]);
    float lift = 0.005f;  // metres in front of the surface, as at the same place the two would flicker
    for (const float part : {1.0f, 0.72f}) {
        const auto corner = [&](int i) {
            const float angle = -2 * Pi * float(i % count) / float(count);
            const float reach = part * (1 - 0.07f * float(i % count * 7 % 4)) / 2;
            return place.Point({std::cos(angle) * reach * size.x, std::sin(angle) * reach * size.y}) + normal * lift;
        };
        const Vector3 center = place.Point({}) + normal * lift;
        for (int i = 0; i < count; i += 2) {
            const Vector3 corners[] = {center, corner(i), corner(i + 1), corner(i + 2)};
            AddQuad(triangles, corners, {0, 0, 1, 1}, half, normal);
        }
        lift *= 1.4f;
    }
    // Floors are covered by thinner things than walls, and more would show the mark through the feet of passers-by.
    Lift(triangles, list.viewer, normal.y > 0.7f ? 0.035f : 0.07f);
}

}  // namespace engine
