#pragma once

#include <vector>

#include "engine/render/Renderer.h"

namespace engine {

// A band through points: beams, drawings. With a lit material it becomes a round tube: ropes, rods.
class LineRenderer : public Renderer {
public:
    std::vector<Vector3> points;
    bool inWorld = true;  // the points are in world coordinates, not relative to the object
    bool closed = false;  // the last point is joined to the first
    float startWidth = 0.1f, endWidth = 0.1f;
    Color startColor, endColor;
    bool facesViewer = true;  // false: the band is flat and faces backwards along the object's forward direction
    float lift = 0;           // metres in front of its surface at which a flat band is drawn, see Lift

    LineRenderer();

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
};

}  // namespace engine
