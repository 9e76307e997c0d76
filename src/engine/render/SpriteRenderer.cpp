#include "engine/render/SpriteRenderer.h"

#include "engine/base/Transform.h"
#include "engine/render/Frustum.h"
#include "engine/render/LineBand.h"

namespace engine {

SpriteRenderer::SpriteRenderer() { materials = {PlainMaterial()}; }

Vector2 SpriteRenderer::Size() const {
    if (!sprite || !sprite->texture) return {};
    return Vector2(sprite->part.width * sprite->texture->Width(), sprite->part.height * sprite->texture->Height()) /
           sprite->pixelsPerUnit;
}

Bounds SpriteRenderer::GetBounds() const {
    return Transformed({Vector3::Zero, Vector3(Size() / 2)}, transform.LocalToWorld());
}

void SpriteRenderer::Collect(DrawList& list) {
    if (!sprite || !sprite->texture || materials.empty() || !materials[0]) return;
    const auto shown = std::make_shared<Material>(*materials[0]);
    shown->texture = sprite->texture;
    shown->twoSided = true;

    const Matrix4& place = transform.LocalToWorld();
    const Vector2 half = Size() / 2;
    const Vector3 corners[] = {place.Point({-half.x, -half.y}), place.Point({-half.x, half.y}),
                               place.Point({half.x, half.y}), place.Point({half.x, -half.y})};
    Rect part = sprite->part;
    if (flipX) part = {part.x + part.width, part.y, -part.width, part.height};
    if (flipY) part = {part.x, part.y + part.height, part.width, -part.height};
    AddQuad(list.Triangles(shown), corners, part, color, -transform.Forward());
}

}  // namespace engine
