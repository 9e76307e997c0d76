#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/render/Texture.h"

namespace engine {

// A flat shape. The origin is the middle of the picture, whose shorter side reaches from -1 to 1; y is up.
class PictureShape {
public:
    static PictureShape Circle(Vector2 center, float radius);
    static PictureShape Ellipse(Vector2 center, Vector2 radii, float degrees = 0);
    static PictureShape Box(Vector2 center, Vector2 size, float corner = 0, float degrees = 0);
    static PictureShape Polygon(std::vector<Vector2> corners);
    // A line with round ends through the points. `bent` makes it a smooth curve instead of straight pieces.
    static PictureShape Stroke(std::vector<Vector2> points, float thickness, bool bent = true);

    // Combine two shapes: what lies in either, in both, or only in the first.
    friend PictureShape operator|(PictureShape a, PictureShape b);
    friend PictureShape operator&(PictureShape a, PictureShape b);
    friend PictureShape operator-(PictureShape a, PictureShape b);
    // Returns the shape larger by this much on all sides, with rounder corners; below 0 smaller.
    PictureShape Grown(float by) const;
    PictureShape Outline(float thickness) const;
    PictureShape Moved(Vector2 way) const;
    PictureShape Mirrored() const;  // left and right change places

    Vector2 Low() const { return low; }  // the shape lies between these corners
    Vector2 High() const { return high; }

private:
    friend class PictureMaker;
    using Distance = std::function<float(Vector2)>;  // from a point to the edge, below 0 inside
    PictureShape(Distance distance, Vector2 low, Vector2 high);

    Distance distance;
    Vector2 low, high;
};

// One colour, or a gradient from the lower end of the shape to the upper one.
struct PictureFill {
    Color low, high;

    PictureFill(Color color) : low(color), high(color) {}
    PictureFill(Color low, Color high) : low(low), high(high) {}
};

// Draws shapes with smooth edges, one over the other.
class PictureMaker {
public:
    PictureMaker(int width, int height, PictureFill ground = Color::Clear);

    // `softness` is the width over which the edge fades.
    void Paint(const PictureShape& shape, PictureFill fill, float softness = 0);

    const TextureRef& Picture() const { return picture; }

private:
    TextureRef picture;
};

}  // namespace engine
