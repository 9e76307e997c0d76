#pragma once

#include <vector>

#include "engine/render/Renderer.h"

namespace engine {

// A band that an object leaves behind it and that fades: skid marks, shooting stars.
class TrailRenderer : public Renderer {
public:
    float time = 1;  // seconds after which each piece disappears
    float startWidth = 0.2f, endWidth = 0;
    Color startColor, endColor{1, 1, 1, 0};  // at the object, and at the far end
    float minDistance = 0.1f;                // metres between two points
    bool emitting = true;                    // false: the band grows no further, and what is there fades
    bool facesViewer = true;  // false: the band is flat and faces backwards along the object's forward direction

    TrailRenderer();

    void Clear() { points.clear(); }
    int PointCount() const { return int(points.size()); }

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
    void LateUpdate() override;

protected:
    void OnShow() override { Clear(); }

private:
    struct Point {
        Vector3 position, facing;
        float age = 0;
        bool joined = true;  // to the point before
    };
    std::vector<Point> points;  // the oldest first; the newest follows the object
    bool wasEmitting = false;
};

}  // namespace engine
