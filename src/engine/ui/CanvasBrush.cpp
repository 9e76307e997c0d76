#include "engine/ui/CanvasBrush.h"

#include <algorithm>

#include "engine/render/DrawList.h"

namespace engine {

namespace {

// Returns the material for showing a picture in the world as it is, without light.
MaterialRef MaterialFor(const TextureRef& texture) {
    auto material = std::make_shared<Material>("Canvas");
    material->texture = texture;
    material->unlit = material->transparent = material->twoSided = true;
    return material;
}

}  // namespace

void CanvasBrush::Quad(const TextureRef& texture, Rect rect, Rect uv, Color color) {
    const float right = rect.x + rect.width, top = rect.y + rect.height;
    color.a *= alpha;
    if (painter) {
        auto point = [&](float x, float y) { return Vector2(place.Point({x, y, 0})); };
        painter->Quad(texture, {point(rect.x, rect.y), point(rect.x, top), point(right, top), point(right, rect.y)}, uv,
                      color);
        return;
    }
    const Vector2 local[4] = {{rect.x, rect.y}, {rect.x, top}, {right, top}, {right, rect.y}};
    const Vector2 picture[4] = {
        {uv.x, uv.y}, {uv.x, uv.y + uv.height}, {uv.x + uv.width, uv.y + uv.height}, {uv.x + uv.width, uv.y}};
    auto& vertices = world->Triangles(MaterialFor(texture));
    for (int i : {0, 1, 2, 0, 2, 3})
        vertices.push_back(
            {place.Point(Vector3(local[i])), place.Vector(Vector3::Back).Normalized(), picture[i], color});
}

void CanvasBrush::Triangles(const TextureRef& texture, const std::vector<PaintVertex>& vertices) {
    std::vector<DrawVertex>* drawn = painter ? nullptr : &world->Triangles(MaterialFor(texture));
    for (size_t i = 0; i + 2 < vertices.size(); i += 3) {
        PaintVertex corners[3] = {vertices[i], vertices[i + 1], vertices[i + 2]};
        for (PaintVertex& corner : corners) {
            const Vector3 point = place.Point(Vector3(corner.position));
            corner.position = Vector2(point);
            corner.color.a *= alpha;
            if (drawn) drawn->push_back({point, place.Vector(Vector3::Back).Normalized(), corner.uv, corner.color});
        }
        if (painter) painter->Triangle(texture, corners[0], corners[1], corners[2]);
    }
}

void CanvasBrush::PushClip(Rect rect) {
    if (!painter) return;
    Vector2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (int i = 0; i < 4; ++i) {
        const Vector3 point =
            place.Point({rect.x + rect.width * float(i & 1), rect.y + rect.height * float(i >> 1), 0});
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    painter->PushClip({low.x, low.y, high.x - low.x, high.y - low.y});
}

void CanvasBrush::PopClip() {
    if (painter) painter->PopClip();
}

}  // namespace engine
