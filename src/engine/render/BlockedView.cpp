#include "engine/render/BlockedView.h"

#include <algorithm>
#include <cmath>

namespace engine {

void BlockedView::Clear(const Matrix4& worldToPicture) {
    toPicture = worldToPicture;
    if (blocks || limits.empty()) limits.assign(size_t(width) * height, 0);
    blocks = false;
}

bool BlockedView::Project(const Bounds& box, const Matrix4& boxToPicture, Corners& corners) const {
    const float* m = boxToPicture.m;
    const Eight x = box.center.x + box.extents.x * Eight{-1, 1, -1, 1, -1, 1, -1, 1};
    const Eight y = box.center.y + box.extents.y * Eight{-1, -1, 1, 1, -1, -1, 1, 1};
    const Eight z = box.center.z + box.extents.z * Eight{-1, -1, -1, -1, 1, 1, 1, 1};
    Eight product[4];
    for (int i = 0; i < 4; ++i) product[i] = m[i] * x + m[4 + i] * y + m[8 + i] * z + m[12 + i];
    for (int i = 0; i < 8; ++i)
        if (product[3][i] < nearest) return false;
    const Eight size = 1 / product[3];
    corners.x = (product[0] * size + 1) * (0.5f * float(width));
    corners.y = (product[1] * size + 1) * (0.5f * float(height));
    corners.nearness = size;
    return true;
}

void BlockedView::Block(const Bounds& box, const Matrix4& place) {
    Corners corners;
    if (!Project(box, toPicture * place, corners)) return;
    // Clockwise seen from outside. A viewer who may stand in the box sees all but what is behind its far sides.
    static constexpr int faces[6][4] = {{0, 2, 3, 1}, {5, 7, 6, 4}, {4, 6, 2, 0},
                                        {1, 3, 7, 5}, {2, 6, 7, 3}, {4, 0, 1, 5}};
    for (const auto& face : faces) {
        Point quad[4];
        for (int i = 0; i < 4; ++i) quad[i] = {corners.x[face[i]], corners.y[face[i]], corners.nearness[face[i]]};
        const float turn =
            (quad[2].x - quad[0].x) * (quad[3].y - quad[1].y) - (quad[2].y - quad[0].y) * (quad[3].x - quad[1].x);
        if (turn > 0) Fill(quad);
    }
}

// Fills the pixels whose middle the face covers, so that neighbouring faces leave no gap.
void BlockedView::Fill(const Point (&corners)[4]) {
    const Point &a = corners[0], &b = corners[1], &c = corners[2];
    const float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (std::abs(area) < 1e-3f) return;
    const float alongX = ((b.nearness - a.nearness) * (c.y - a.y) - (c.nearness - a.nearness) * (b.y - a.y)) / area;
    const float alongY = ((c.nearness - a.nearness) * (b.x - a.x) - (b.nearness - a.nearness) * (c.x - a.x)) / area;

    // Each edge limits the rows of pixels on the left or on the right. The slope of a level one is endless, so that it
    // limits nothing.
    float low = INFINITY, high = -INFINITY, slopes[4];
    bool isRight[4];
    for (int i = 0; i < 4; ++i) {
        const Point &from = corners[i], &to = corners[(i + 1) % 4];
        low = std::min(low, from.y);
        high = std::max(high, from.y);
        slopes[i] = (to.x - from.x) / (to.y - from.y);
        isRight[i] = (to.y >= from.y) == (area > 0);
    }
    const auto pixel = [](float edge, int size) { return int(std::clamp(edge + 0.5f, 0.0f, float(size))); };
    const int endRow = pixel(high, height);
    for (int row = pixel(low, height); row < endRow; ++row) {
        const float y = float(row) + 0.5f;
        float left = 0, right = float(width);
        for (int i = 0; i < 4; ++i) {
            const float x = corners[i].x + slopes[i] * (y - corners[i].y);
            if (isRight[i])
                right = std::min(right, x);
            else
                left = std::max(left, x);
        }
        const int first = pixel(left, width), end = pixel(right, width);
        const float atLeft = a.nearness + (y - a.y) * alongY + (0.5f - a.x) * alongX;
        float* limit = &limits[size_t(row) * width];
        for (int x = first; x < end; ++x) limit[x] = std::max(limit[x], atLeft + float(x) * alongX);
    }
    blocks = true;
}

bool BlockedView::Hides(const Bounds& bounds) const {
    if (!blocks) return false;
    Corners corners;
    if (!Project(bounds, toPicture, corners)) return false;
    float left = INFINITY, right = -INFINITY, low = INFINITY, high = -INFINITY, front = 0;
    for (int i = 0; i < 8; ++i) {
        left = std::min(left, corners.x[i]);
        right = std::max(right, corners.x[i]);
        low = std::min(low, corners.y[i]);
        high = std::max(high, corners.y[i]);
        front = std::max(front, corners.nearness[i]);
    }
    // One pixel more on each side, as the edges of blocking boxes are only known to half a pixel.
    const auto pixel = [](float at, int size) { return int(std::clamp(at, 0.0f, float(size - 1))); };
    const int firstColumn = pixel(left - 1, width), lastColumn = pixel(right + 1, width);
    for (int row = pixel(low - 1, height), last = pixel(high + 1, height); row <= last; ++row) {
        const float* limit = &limits[size_t(row) * width];
        int seen = 0;
        for (int x = firstColumn; x <= lastColumn; ++x) seen |= limit[x] <= front;
        if (seen) return false;
    }
    return true;
}

}  // namespace engine
