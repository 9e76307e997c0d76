#include "engine/render/TrailRenderer.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Transform.h"
#include "engine/render/LineBand.h"

namespace engine {

TrailRenderer::TrailRenderer() { materials = {PlainMaterial()}; }

void TrailRenderer::LateUpdate() {
    for (Point& point : points) point.age += Time().Delta();
    std::erase_if(points, [this](const Point& point) { return point.age > time; });
    if (emitting) {
        const Point here{transform.Position(), facesViewer ? Vector3::Zero : -transform.Forward(), 0, wasEmitting};
        // The newest point moves with the object until it is minDistance away from the one before.
        const size_t count = points.size();
        if (wasEmitting && count > 1 && points.back().joined &&
            Vector3::Distance(points[count - 2].position, points.back().position) < minDistance)
            points.back() = here;
        else
            points.push_back(here);
    }
    wasEmitting = emitting;
}

Bounds TrailRenderer::GetBounds() const {
    Bounds bounds{transform.Position(), Vector3::Zero};
    for (const Point& point : points) bounds.Encapsulate(point.position);
    bounds.extents += Vector3::One * (std::max(startWidth, endWidth) / 2);
    return bounds;
}

void TrailRenderer::Collect(DrawList& list) {
    if (materials.empty()) return;
    std::vector<BandPoint> band;
    std::vector<DrawVertex>& triangles = list.Triangles(materials[0]);
    for (const Point& point : points) {
        if (!point.joined) {
            AddBand(triangles, band, list.viewer);
            band.clear();
        }
        const float part = std::min(point.age / std::max(time, 1e-3f), 1.0f);
        band.push_back({point.position, startWidth + (endWidth - startWidth) * part,
                        Color::Lerp(startColor, endColor, part), point.facing});
    }
    AddBand(triangles, band, list.viewer);
}

}  // namespace engine
