#pragma once

#include <vector>

#include "engine/math/Geometry.h"
#include "engine/math/Matrix.h"

namespace engine {

// Finds out what large solid things, such as houses, hide from a camera: a small picture of the distance at which each
// direction is blocked.
class BlockedView {
public:
    // Begins a new picture in which nothing blocks the view.
    void Clear(const Matrix4& worldToPicture);
    void Block(const Bounds& box, const Matrix4& place);
    // Returns whether all of the box lies behind the boxes that were given to Block.
    bool Hides(const Bounds& bounds) const;

private:
    static constexpr int width = 320, height = 180;
    struct Point {
        float x, y;             // in pixels
        float inverseDistance;  // 1 / distance, which is even across a flat face
    };
    static constexpr float nearest = 0.5f;  // metres: what reaches closer to the viewer blocks nothing
    bool Project(Vector3 place, Point& point) const;
    void Fill(const Point (&corners)[4]);

    Matrix4 toPicture;
    bool blocks = false;
    std::vector<float> limits;  // 1 / distance from which on nothing is seen; 0 where nothing is in the way
};

}  // namespace engine
