#include "engine/ui/Image.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/CanvasBrush.h"

namespace engine {

CanvasRect& Graphic::GetRect() const { return *GetComponent<CanvasRect>(); }

namespace {

// Returns how many canvas units a pixel of the sprite takes up.
float UnitsPerPixel(const Sprite& sprite) { return 100 / std::max(1.0f, sprite.pixelsPerUnit); }

Vector2 PixelSize(const Sprite& sprite) {
    return {sprite.part.width * float(sprite.texture->Width()), sprite.part.height * float(sprite.texture->Height())};
}

Rect Inner(Rect outer, float x, float y, float width, float height) {
    return {outer.x + outer.width * x, outer.y + outer.height * y, outer.width * width, outer.height * height};
}

}  // namespace

Vector2 Image::PreferredSize(float) const {
    const SpriteRef& shown = Shown();
    if (!shown || !shown->texture || type == Type::Sliced) return {};
    return PixelSize(*shown) * UnitsPerPixel(*shown);
}

void Image::Paint(CanvasBrush& brush) {
    Rect rect = GetRect().LocalRect();
    const SpriteRef& shown = Shown();
    const Color tint = ShownColor();
    const TextureRef texture = shown ? shown->texture : nullptr;
    Rect uv = shown ? shown->part : Rect{0, 0, 1, 1};
    if (material) {
        uv.x += material->textureOffset.x;
        uv.y += material->textureOffset.y;
    }
    if (texture && preserveAspect) {
        const Vector2 size = PixelSize(*shown);
        const float scale = std::min(rect.width / size.x, rect.height / size.y);
        const Vector2 fitted = size * scale;
        rect = {rect.x + (rect.width - fitted.x) / 2, rect.y + (rect.height - fitted.y) / 2, fitted.x, fitted.y};
    }
    if (texture && type == Type::Sliced) {
        PaintSliced(brush, rect, *shown, tint);
        return;
    }
    if (type == Type::Filled) {
        const float amount = std::clamp(fillAmount, 0.0f, 1.0f);
        if (amount <= 0) return;
        if (fill == Fill::Radial && amount < 1) {
            PaintRadial(brush, rect, texture, uv, tint);
            return;
        }
        const float start = fillFromEnd ? 1 - amount : 0;
        if (fill == Fill::Horizontal) {
            rect = Inner(rect, start, 0, amount, 1);
            uv = Inner(uv, start, 0, amount, 1);
        } else if (fill == Fill::Vertical) {
            rect = Inner(rect, 0, start, 1, amount);
            uv = Inner(uv, 0, start, 1, amount);
        }
    }
    brush.Quad(texture, rect, uv, tint);
}

void Image::PaintSliced(CanvasBrush& brush, Rect rect, const Sprite& shown, Color tint) {
    const Vector2 pixels = PixelSize(shown);
    const float units = UnitsPerPixel(shown);
    // A border that is too large for the rectangle shrinks evenly.
    const float fitX = std::min(1.0f, rect.width / std::max(0.001f, (shown.border.x + shown.border.z) * units));
    const float fitY = std::min(1.0f, rect.height / std::max(0.001f, (shown.border.y + shown.border.w) * units));
    const float fit = std::min(fitX, fitY) * units;
    const float x[4] = {rect.x, rect.x + shown.border.x * fit, rect.x + rect.width - shown.border.z * fit,
                        rect.x + rect.width};
    const float y[4] = {rect.y, rect.y + shown.border.y * fit, rect.y + rect.height - shown.border.w * fit,
                        rect.y + rect.height};
    const float u[4] = {0, shown.border.x / pixels.x, 1 - shown.border.z / pixels.x, 1};
    const float v[4] = {0, shown.border.y / pixels.y, 1 - shown.border.w / pixels.y, 1};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect piece{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
            if (piece.width <= 0 || piece.height <= 0) continue;
            brush.Quad(shown.texture, piece,
                       Inner(shown.part, u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]), tint);
        }
    }
}

// Paints triangles that fan out from the middle to the edge of the rectangle.
void Image::PaintRadial(CanvasBrush& brush, Rect rect, const TextureRef& texture, Rect uv, Color tint) const {
    auto corner = [&](float turn) {
        const float angle = (fillFromEnd ? -turn : turn) * 2 * Pi;
        const Vector2 way{std::sin(angle), std::cos(angle)};
        const Vector2 at = way * (0.5f / std::max(std::abs(way.x), std::abs(way.y))) + Vector2(0.5f, 0.5f);
        return PaintVertex{{rect.x + rect.width * at.x, rect.y + rect.height * at.y},
                           {uv.x + uv.width * at.x, uv.y + uv.height * at.y},
                           tint};
    };
    const PaintVertex middle{rect.Center(), uv.Center(), tint};
    std::vector<PaintVertex> vertices;
    const float amount = std::clamp(fillAmount, 0.0f, 1.0f);
    for (float from = 0; from < amount;) {
        // Stops at each corner, so that none is cut off.
        const float to = std::min(amount, (std::floor(from * 8 + 1e-4f) + 1) / 8);
        vertices.insert(vertices.end(), {middle, corner(from), corner(to)});
        from = to;
    }
    brush.Triangles(texture, vertices);
}

void RawImage::Paint(CanvasBrush& brush) { brush.Quad(texture, GetRect().LocalRect(), part, ShownColor()); }

}  // namespace engine
