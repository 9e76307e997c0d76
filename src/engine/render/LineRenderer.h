#pragma once

#include <vector>

#include "engine/render/Renderer.h"

namespace engine {

// A band through points: beams, drawings. With a material that takes light it is round: ropes, rods.
class LineRenderer : public Renderer {
public:
    std::vector<Vector3> points;
    bool inWorld = true;  // the points are in the world, not under the object
    bool closed = false;  // the last point is joined to the first
    float startWidth = 0.1f, endWidth = 0.1f;
    Color startColor, endColor;
    bool facesViewer = true;  // otherwise it lies flat, seen by who looks along the object's forward direction

    LineRenderer();

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
};

}  // namespace engine
