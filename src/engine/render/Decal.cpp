#include "engine/render/Decal.h"

#include "engine/base/Transform.h"
#include "engine/render/Frustum.h"
#include "engine/render/LineBand.h"

namespace engine {

Decal::Decal() { materials = {PlainMaterial()}; }

Bounds Decal::GetBounds() const { return Transformed({Vector3::Zero, Vector3(size / 2)}, transform.LocalToWorld()); }

void Decal::Collect(DrawList& list) {
    if (materials.empty()) return;
    // A little in front of the surface, or the two would flicker.
    const Vector3 normal = -transform.Forward(), lift = normal * 0.005f;
    const Matrix4& place = transform.LocalToWorld();
    const Vector2 half = size / 2;
    const Vector3 corners[] = {place.Point({-half.x, -half.y}) + lift, place.Point({-half.x, half.y}) + lift,
                               place.Point({half.x, half.y}) + lift, place.Point({half.x, -half.y}) + lift};
    AddQuad(list.Triangles(materials[0]), corners, {0, 0, 1, 1}, color, normal);
}

}  // namespace engine
