/*
 * Brings the points into world space, spreads width and colour evenly over their number and leaves
 * the triangles to AddTube or AddBand. The first material decides which: a null one counts as
 * unlit and gives a band.
 */
#include "engine/render/LineRenderer.h"

#include <algorithm>

#include "engine/base/Transform.h"
#include "engine/render/LineBand.h"

namespace engine {

LineRenderer::LineRenderer() { materials = {PlainMaterial()}; }

Bounds LineRenderer::GetBounds() const {
    Bounds bounds{transform.Position(), Vector3::Zero};
    for (size_t i = 0; i < points.size(); ++i) {
        const Vector3 point = inWorld ? points[i] : transform.TransformPoint(points[i]);
        // Starts the box at the first point; otherwise it would also enclose the object's
        // position, which may be far from points in world coordinates.
        if (i == 0) bounds.center = point;
        bounds.Encapsulate(point);
    }
    bounds.extents += Vector3::One * (std::max(startWidth, endWidth) / 2);
    return bounds;
}

void LineRenderer::Collect(DrawList& list) {
    if (points.size() < 2 || materials.empty()) return;
    std::vector<BandPoint> band;
    // A closed line visits its first point again at the end: four points give five steps, and 4 %
    // 4 leads back to point 0.
    const size_t count = points.size() + (closed ? 1 : 0);
    for (size_t i = 0; i < count; ++i) {
        const float part = float(i) / (count - 1);
        const Vector3 point = points[i % points.size()];
        band.push_back({inWorld ? point : transform.TransformPoint(point), startWidth + (endWidth - startWidth) * part,
                        Color::Lerp(startColor, endColor, part), facesViewer ? Vector3::Zero : -transform.Forward()});
    }
    std::vector<DrawVertex>& triangles = list.Triangles(materials[0]);
    if (materials[0] && !materials[0]->unlit) return AddTube(triangles, band);
    AddBand(triangles, band, list.viewer);
    if (lift > 0) Lift(triangles, list.viewer, lift);
}

}  // namespace engine
