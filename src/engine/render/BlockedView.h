#pragma once

#include <vector>

#include "engine/math/Geometry.h"
#include "engine/math/Matrix.h"

namespace engine {

// Finds out what large solid things, such as houses, hide from a camera: a small picture of the distance at which each
// direction is blocked.
class BlockedView {
public:
    // Size of the small picture, in pixels: a smaller one hides less, but takes less time.
    BlockedView(int width, int height) : width(width), height(height) {}
    // Begins a new picture in which nothing blocks the view.
    void Clear(const Matrix4& worldToPicture);
    // Things inside of the box stay visible, as the viewer may stand in it, too.
    void Block(const Bounds& box, const Matrix4& place);
    // Returns whether all of the box lies behind the boxes that were given to Block.
    bool Hides(const Bounds& bounds) const;

private:
    struct Point {
        float x, y;      // in pixels
        float nearness;  // grows towards the viewer, evenly across a flat face
    };
    // One number for each corner of a box; the processor computes four at once.
    using Eight = float __attribute__((vector_size(32)));
    struct Corners {
        Eight x, y, nearness;  // as in Point
    };
    static constexpr float nearest = 0.5f;  // metres: what reaches closer to the viewer blocks nothing
    // Finds the corners of a box in the picture. Returns false if one is too near or behind the viewer.
    bool Project(const Bounds& box, const Matrix4& boxToPicture, Corners& corners) const;
    void Fill(const Point (&corners)[4]);

    int width, height;
    Matrix4 toPicture;
    bool blocks = false;
    std::vector<float> limits;  // nearness below which nothing is seen; 0 where nothing is in the way
};

}  // namespace engine
