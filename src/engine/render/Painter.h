#pragma once

#include <vector>

#include "engine/render/Texture.h"

namespace engine {

// A corner of a flat triangle: pixels from the lower left of the picture, texture coordinates and colour.
struct PaintVertex {
    Vector2 position;
    Vector2 uv;
    Color color;
};

// Draws flat triangles over the finished picture, in the order in which they are added: the canvas, texts, lines.
// Colours are sRGB and come out as written. It is filled during the layout phase of a frame, drawn at its end and
// emptied at the beginning of the next. Without a window it only collects, which tests can read.
class Painter {
public:
    struct Batch {
        TextureRef texture;                 // null: plain colour
        Rect clip;                          // in pixels; what lies outside is cut off
        std::vector<PaintVertex> vertices;  // three for each triangle
    };

    // Cuts off everything that is added until PopClip and lies outside the rectangle. Nested rectangles intersect.
    void PushClip(Rect pixels);
    void PopClip();

    void Triangle(const TextureRef& texture, const PaintVertex& a, const PaintVertex& b, const PaintVertex& c);
    // `corners` are the lower left, upper left, upper right and lower right one. The part `uv` of the texture is spread
    // over them.
    void Quad(const TextureRef& texture, const Vector2 (&corners)[4], Rect uv, Color color);
    void Line(Vector2 from, Vector2 to, float thickness, Color color);

    // Size of the picture in pixels.
    Vector2 size{1280, 720};

    const std::vector<Batch>& Batches() const { return batches; }
    void Clear();

private:
    Batch& BatchFor(const TextureRef& texture);

    std::vector<Batch> batches;
    std::vector<Rect> clips;
};

// The painter of the current world's screen.
Painter& ScreenPainter();

}  // namespace engine
