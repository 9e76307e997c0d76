#include "engine/render/Painter.h"

#include <algorithm>

namespace engine {

// Vertex lists of the last frame. They are used again, as each frame paints about as much as the one before.
static thread_local std::vector<std::vector<PaintVertex>> spare;
static constexpr size_t mostSpare = 64;

void Painter::PushClip(Rect pixels) {
    if (!clips.empty()) {
        const Rect outer = clips.back();
        const float left = std::max(pixels.x, outer.x), low = std::max(pixels.y, outer.y);
        const float right = std::min(pixels.x + pixels.width, outer.x + outer.width);
        const float high = std::min(pixels.y + pixels.height, outer.y + outer.height);
        pixels = {left, low, std::max(0.0f, right - left), std::max(0.0f, high - low)};
    }
    clips.push_back(pixels);
}

void Painter::PopClip() {
    if (!clips.empty()) clips.pop_back();
}

Painter::Batch& Painter::BatchFor(const TextureRef& texture) {
    const Rect clip = clips.empty() ? Rect{0, 0, size.x, size.y} : clips.back();
    auto same = [](const Rect& a, const Rect& b) {
        return a.x == b.x && a.y == b.y && a.width == b.width && a.height == b.height;
    };
    if (!batches.empty() && batches.back().texture == texture && same(batches.back().clip, clip)) return batches.back();
    batches.push_back({texture, clip, {}});
    if (!spare.empty()) {
        batches.back().vertices = std::move(spare.back());
        spare.pop_back();
    }
    return batches.back();
}

void Painter::Triangle(const TextureRef& texture, const PaintVertex& a, const PaintVertex& b, const PaintVertex& c) {
    auto& vertices = BatchFor(texture).vertices;
    vertices.insert(vertices.end(), {a, b, c});
}

void Painter::Quad(const TextureRef& texture, const Vector2 (&corners)[4], Rect uv, Color color) {
    const float right = uv.x + uv.width, top = uv.y + uv.height;
    const PaintVertex a{corners[0], {uv.x, uv.y}, color}, b{corners[1], {uv.x, top}, color},
        c{corners[2], {right, top}, color}, d{corners[3], {right, uv.y}, color};
    auto& vertices = BatchFor(texture).vertices;
    vertices.insert(vertices.end(), {a, b, c, a, c, d});
}

void Painter::Line(Vector2 from, Vector2 to, float thickness, Color color) {
    const Vector2 along = (to - from).Normalized(), across{-along.y, along.x};
    // The edges fade out over a pixel; a line thinner than a pixel is drawn fainter instead.
    const float solid = std::max(0.0f, thickness - 1) / 2, outer = solid + 1;
    color.a *= std::min(1.0f, thickness);
    const Color edge = color.WithAlpha(0);
    auto& vertices = BatchFor(nullptr).vertices;
    auto band = [&](float low, Color lowColor, float high, Color highColor) {
        const PaintVertex a{from + across * low, {}, lowColor}, b{to + across * low, {}, lowColor},
            c{to + across * high, {}, highColor}, d{from + across * high, {}, highColor};
        vertices.insert(vertices.end(), {a, b, c, a, c, d});
    };
    band(-outer, edge, -solid, color);
    if (solid > 0) band(-solid, color, solid, color);
    band(solid, color, outer, edge);
}

void Painter::Clear() {
    // Goes backwards, so that the first batch of the next frame gets the list that the first one had.
    for (size_t i = std::min(batches.size(), mostSpare - std::min(mostSpare, spare.size())); i-- > 0;) {
        batches[i].vertices.clear();
        spare.push_back(std::move(batches[i].vertices));
    }
    batches.clear();
    clips.clear();
}

}  // namespace engine
