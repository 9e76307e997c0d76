#pragma once

#include <vector>

#include "engine/math/Matrix.h"
#include "engine/render/Painter.h"

namespace engine {

class DrawList;

// Paints the rectangles of a canvas, onto the screen or into the world. Coordinates are those of the current rectangle.
class CanvasBrush {
public:
    explicit CanvasBrush(Painter& painter) : painter(&painter) {}
    explicit CanvasBrush(DrawList& world) : world(&world) {}

    Matrix4 place;    // from the current rectangle to the screen or the world
    float alpha = 1;  // opacity of all groups above the current rectangle

    // Pixels for a canvas unit, to choose a size in which letters are sharp.
    float PixelsPerUnit() const { return painter ? place.Scale().x : 100 * place.Scale().x; }

    void Quad(const TextureRef& texture, Rect rect, Rect uv, Color color);
    // Three vertices make a triangle.
    void Triangles(const TextureRef& texture, const std::vector<PaintVertex>& vertices);

    // Cuts off everything that is painted outside the rectangle until PopClip. Only works on the screen, and ignores
    // rotation.
    void PushClip(Rect rect);
    void PopClip();

private:
    Painter* painter = nullptr;
    DrawList* world = nullptr;
};

}  // namespace engine
