#include "engine/render/BlockedView.h"

#include <algorithm>
#include <cmath>

namespace engine {

void BlockedView::Clear(const Matrix4& worldToPicture) {
    toPicture = worldToPicture;
    parallel = toPicture.m[3] == 0 && toPicture.m[7] == 0 && toPicture.m[11] == 0;
    if (blocks || limits.empty()) limits.assign(size_t(width) * height, 0);
    blocks = false;
}

bool BlockedView::Project(const Bounds& box, const Matrix4& boxToPicture, Point (&corners)[8]) const {
    const float* m = boxToPicture.m;
    const Vector4 middle = boxToPicture * Vector4{box.center.x, box.center.y, box.center.z, 1};
    for (int i = 0; i < 8; ++i) {
        const float x = i & 1 ? box.extents.x : -box.extents.x, y = i & 2 ? box.extents.y : -box.extents.y,
                    z = i & 4 ? box.extents.z : -box.extents.z;
        const float w = middle.w + m[3] * x + m[7] * y + m[11] * z;
        if (w < nearest) return false;
        const float size = 1 / w;
        corners[i] = {((middle.x + m[0] * x + m[4] * y + m[8] * z) * size * 0.5f + 0.5f) * width,
                      ((middle.y + m[1] * x + m[5] * y + m[9] * z) * size * 0.5f + 0.5f) * height,
                      parallel ? 1 - (middle.z + m[2] * x + m[6] * y + m[10] * z) : size};
    }
    return true;
}

void BlockedView::Block(const Bounds& box, const Matrix4& place) {
    Point corners[8];
    if (!Project(box, toPicture * place, corners)) return;
    // Clockwise seen from outside. A viewer who may stand in the box sees all but what is behind its far sides.
    static constexpr int faces[6][4] = {{0, 2, 3, 1}, {5, 7, 6, 4}, {4, 6, 2, 0},
                                        {1, 3, 7, 5}, {2, 6, 7, 3}, {4, 0, 1, 5}};
    for (const auto& face : faces) {
        const Point quad[4] = {corners[face[0]], corners[face[1]], corners[face[2]], corners[face[3]]};
        const float turn =
            (quad[2].x - quad[0].x) * (quad[3].y - quad[1].y) - (quad[2].y - quad[0].y) * (quad[3].x - quad[1].x);
        if (parallel ? turn < 0 : turn > 0) Fill(quad);
    }
}

// Fills the pixels whose middle the face covers, so that neighbouring faces leave no gap.
void BlockedView::Fill(const Point (&corners)[4]) {
    const Point &a = corners[0], &b = corners[1], &c = corners[2];
    const float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (std::abs(area) < 1e-3f) return;
    const float alongX = ((b.nearness - a.nearness) * (c.y - a.y) - (c.nearness - a.nearness) * (b.y - a.y)) / area;
    const float alongY = ((c.nearness - a.nearness) * (b.x - a.x) - (b.nearness - a.nearness) * (c.x - a.x)) / area;

    float low = INFINITY, high = -INFINITY, slopes[4];
    for (int i = 0; i < 4; ++i) {
        const Point &from = corners[i], &to = corners[(i + 1) % 4];
        low = std::min(low, from.y);
        high = std::max(high, from.y);
        slopes[i] = (to.x - from.x) / (to.y - from.y);
    }
    const int firstRow = int(std::ceil(std::clamp(low - 0.5f, 0.0f, float(height))));
    const int endRow = int(std::ceil(std::clamp(high - 0.5f, 0.0f, float(height))));
    for (int row = firstRow; row < endRow; ++row) {
        const float y = float(row) + 0.5f;
        float left = INFINITY, right = -INFINITY;
        for (int i = 0; i < 4; ++i) {
            const Point &from = corners[i], &to = corners[(i + 1) % 4];
            if ((from.y <= y) == (to.y <= y)) continue;
            const float x = from.x + slopes[i] * (y - from.y);
            left = std::min(left, x);
            right = std::max(right, x);
        }
        const int first = int(std::ceil(std::clamp(left - 0.5f, 0.0f, float(width))));
        const int end = int(std::ceil(std::clamp(right - 0.5f, 0.0f, float(width))));
        const float atLeft = a.nearness + (y - a.y) * alongY + (0.5f - a.x) * alongX;
        float* limit = &limits[size_t(row) * width];
        for (int x = first; x < end; ++x) limit[x] = std::max(limit[x], atLeft + float(x) * alongX);
    }
    blocks = true;
}

bool BlockedView::Hides(const Bounds& bounds) const {
    if (!blocks) return false;
    Point corners[8];
    if (!Project(bounds, toPicture, corners)) return false;
    float left = INFINITY, right = -INFINITY, low = INFINITY, high = -INFINITY, front = 0;
    for (const Point& corner : corners) {
        left = std::min(left, corner.x);
        right = std::max(right, corner.x);
        low = std::min(low, corner.y);
        high = std::max(high, corner.y);
        front = std::max(front, corner.nearness);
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
