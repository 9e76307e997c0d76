#pragma once

#include <vector>

#include "engine/math/Matrix.h"
#include "engine/render/Painter.h"

namespace engine {

class DrawList;

// Paints in the coordinates of one rectangle after the other, onto the screen or into the world.
class CanvasBrush {
public:
    explicit CanvasBrush(Painter& painter) : painter(&painter) {}
    explicit CanvasBrush(DrawList& world) : world(&world) {}

    Matrix4 place;    // from the rectangle that is being painted to the screen or world
    float alpha = 1;  // of all groups above it

    // Pixels a unit, for choosing a sharp size of letters.
    float PixelsPerUnit() const { return painter ? place.Scale().x : 100 * place.Scale().x; }

    void Quad(const TextureRef& texture, Rect rect, Rect uv, Color color);
    // Three vertices a triangle.
    void Triangles(const TextureRef& texture, const std::vector<PaintVertex>& vertices);

    // Cuts off what is painted outside the rectangle; only on the screen, and along its edges.
    void PushClip(Rect rect);
    void PopClip();

private:
    Painter* painter = nullptr;
    DrawList* world = nullptr;
};

}  // namespace engine
