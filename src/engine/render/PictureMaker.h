#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/render/Texture.h"

namespace engine {

// A flat shape. Points are counted from the middle of the picture; its shorter side reaches from -1 to 1, y is up.
class PictureShape {
public:
    static PictureShape Circle(Vector2 center, float radius);
    static PictureShape Ellipse(Vector2 center, Vector2 radii, float degrees = 0);
    static PictureShape Box(Vector2 center, Vector2 size, float corner = 0, float degrees = 0);
    static PictureShape Polygon(std::vector<Vector2> corners, float corner = 0);
    // A line with round ends through the points, bent smoothly if asked.
    static PictureShape Stroke(std::span<const Vector2> points, float thickness, bool smooth = true);

    // What lies in both, or in the first only.
    friend PictureShape operator&(const PictureShape& a, const PictureShape& b);
    friend PictureShape operator-(const PictureShape& a, const PictureShape& b);
    PictureShape Grown(float by) const;
    // A band of this thickness along the edge.
    PictureShape Outline(float thickness) const;

private:
    friend class PictureMaker;
    std::function<float(Vector2)> distance;  // to the edge, below 0 inside
    Vector2 low, high;                       // the shape lies between these
};

// One colour, or a change from the lower edge of the shape to the upper one.
struct PictureFill {
    Color low, high;

    PictureFill(Color color) : low(color), high(color) {}
    PictureFill(Color low, Color high) : low(low), high(high) {}
};

// Draws shapes with smooth edges, one over the other.
class PictureMaker {
public:
    PictureMaker(int width, int height, PictureFill ground = Color::Clear);

    void Paint(const PictureShape& shape, PictureFill fill, float softness = 0);
    TextureRef Picture() const { return texture; }

private:
    TextureRef texture;
};

}  // namespace engine
