#include "engine/render/BlockedView.h"

#include <algorithm>
#include <cmath>

namespace engine {

void BlockedView::Clear(const Matrix4& worldToPicture) {
    toPicture = worldToPicture;
    if (blocks || limits.empty()) limits.assign(size_t(width) * height, 0);
    blocks = false;
}

bool BlockedView::Project(Vector3 place, Point& point) const {
    const Vector4 at = toPicture * Vector4{place.x, place.y, place.z, 1};
    if (at.w < nearest) return false;
    point = {(at.x / at.w * 0.5f + 0.5f) * width, (at.y / at.w * 0.5f + 0.5f) * height, 1 / at.w};
    return true;
}

void BlockedView::Block(const Bounds& box, const Matrix4& place) {
    Point corners[8];
    for (int i = 0; i < 8; ++i) {
        const Vector3 side{i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f};
        if (!Project(place.Point(box.center + Vector3::Scale(box.extents, side)), corners[i])) return;
    }
    // Clockwise seen from outside. Only the faces on the far side of the box are filled in: behind them nothing is
    // seen.
    static constexpr int faces[6][4] = {{0, 2, 3, 1}, {5, 7, 6, 4}, {4, 6, 2, 0},
                                        {1, 3, 7, 5}, {2, 6, 7, 3}, {4, 0, 1, 5}};
    for (const auto& face : faces) {
        const Point quad[4] = {corners[face[0]], corners[face[1]], corners[face[2]], corners[face[3]]};
        const float turn =
            (quad[2].x - quad[0].x) * (quad[3].y - quad[1].y) - (quad[2].y - quad[0].y) * (quad[3].x - quad[1].x);
        if (turn > 0) Fill(quad);
    }
}

// Fills the pixels whose middle the face covers, so that neighbouring faces leave no gap.
void BlockedView::Fill(const Point (&corners)[4]) {
    // 1 / distance changes evenly along x and y of the picture.
    const Point &a = corners[0], &b = corners[1], &c = corners[2];
    const float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (std::abs(area) < 1e-3f) return;
    const float alongX = ((b.inverseDistance - a.inverseDistance) * (c.y - a.y) -
                          (c.inverseDistance - a.inverseDistance) * (b.y - a.y)) /
                         area;
    const float alongY = ((c.inverseDistance - a.inverseDistance) * (b.x - a.x) -
                          (b.inverseDistance - a.inverseDistance) * (c.x - a.x)) /
                         area;

    float low = INFINITY, high = -INFINITY;
    for (const Point& corner : corners) {
        low = std::min(low, corner.y);
        high = std::max(high, corner.y);
    }
    const int firstRow = int(std::ceil(std::clamp(low - 0.5f, 0.0f, float(height))));
    const int endRow = int(std::ceil(std::clamp(high - 0.5f, 0.0f, float(height))));
    for (int row = firstRow; row < endRow; ++row) {
        const float y = float(row) + 0.5f;
        float left = INFINITY, right = -INFINITY;
        for (int i = 0; i < 4; ++i) {
            const Point &from = corners[i], &to = corners[(i + 1) % 4];
            if ((from.y <= y) == (to.y <= y)) continue;
            const float x = from.x + (to.x - from.x) * (y - from.y) / (to.y - from.y);
            left = std::min(left, x);
            right = std::max(right, x);
        }
        const int first = int(std::ceil(std::clamp(left - 0.5f, 0.0f, float(width))));
        const int end = int(std::ceil(std::clamp(right - 0.5f, 0.0f, float(width))));
        float inverseDistance = a.inverseDistance + (y - a.y) * alongY + (float(first) + 0.5f - a.x) * alongX;
        float* limit = &limits[size_t(row) * width];
        for (int x = first; x < end; ++x, inverseDistance += alongX) limit[x] = std::max(limit[x], inverseDistance);
    }
    blocks = true;
}

bool BlockedView::Hides(const Bounds& bounds) const {
    if (!blocks) return false;
    float left = INFINITY, right = -INFINITY, low = INFINITY, high = -INFINITY, front = 0;
    for (int i = 0; i < 8; ++i) {
        const Vector3 side{i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f};
        Point corner;
        if (!Project(bounds.center + Vector3::Scale(bounds.extents, side), corner)) return false;
        left = std::min(left, corner.x);
        right = std::max(right, corner.x);
        low = std::min(low, corner.y);
        high = std::max(high, corner.y);
        front = std::max(front, corner.inverseDistance);
    }
    // One pixel more on each side, as the edges of blocking boxes are only known to half a pixel.
    const auto pixel = [](float at, int size) { return int(std::clamp(std::floor(at), 0.0f, float(size - 1))); };
    const int firstColumn = pixel(left - 1, width), lastColumn = pixel(right + 1, width);
    for (int row = pixel(low - 1, height), last = pixel(high + 1, height); row <= last; ++row) {
        const float* limit = &limits[size_t(row) * width];
        for (int x = firstColumn; x <= lastColumn; ++x)
            if (limit[x] <= front) return false;
    }
    return true;
}

}  // namespace engine
