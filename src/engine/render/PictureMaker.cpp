#include "engine/render/PictureMaker.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/math/ByteColor.h"

namespace engine {

namespace {

// Turns `v` back by an angle; `way` holds the cosine and sine of it.
Vector2 TurnedBack(Vector2 v, Vector2 way) { return {v.x * way.x + v.y * way.y, v.y * way.x - v.x * way.y}; }
Vector2 Way(float degrees) { return {std::cos(degrees * DegreesToRadians), std::sin(degrees * DegreesToRadians)}; }

Vector2 Lowest(Vector2 a, Vector2 b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }
Vector2 Highest(Vector2 a, Vector2 b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }

float ToSegment(Vector2 p, Vector2 a, Vector2 b) {
    const Vector2 way = b - a, from = p - a;
    const float t = std::clamp(Vector2::Dot(from, way) / std::max(way.SqrLength(), 1e-12f), 0.0f, 1.0f);
    return (from - way * t).Length();
}

// Returns more points, on a smooth curve through the given ones.
std::vector<Vector2> Bent(const std::vector<Vector2>& points) {
    constexpr int steps = 6;
    std::vector<Vector2> curve;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Vector2 a = points[i > 0 ? i - 1 : 0], b = points[i], c = points[i + 1],
                      d = points[std::min(i + 2, points.size() - 1)];
        for (int step = 0; step < steps; ++step) {
            const float t = float(step) / steps, t2 = t * t, t3 = t2 * t;
            curve.push_back((b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * t2 + (b * 3 - a - c * 3 + d) * t3) *
                            0.5f);
        }
    }
    curve.push_back(points.back());
    return curve;
}

// Blends a colour over some pixels in a row. `over` is its opacity.
void Blend(uint8_t* pixels, int count, Color color, float over) {
    for (; count > 0; --count, pixels += 4) {
        const float under = pixels[3] / 255.0f, alpha = over + under * (1 - over);
        if (alpha <= 0) continue;
        const float part = over / alpha, wanted[] = {color.r * 255, color.g * 255, color.b * 255};
        for (int i = 0; i < 3; ++i) pixels[i] = uint8_t(pixels[i] + (wanted[i] - pixels[i]) * part + 0.5f);
        pixels[3] = uint8_t(alpha * 255 + 0.5f);
    }
}

}  // namespace

PictureShape::PictureShape(Distance distance, Vector2 low, Vector2 high)
    : distance(std::move(distance)), low(low), high(high) {}

PictureShape PictureShape::Circle(Vector2 center, float radius) { return Ellipse(center, {radius, radius}); }

PictureShape PictureShape::Ellipse(Vector2 center, Vector2 radii, float degrees) {
    radii = Highest(radii, {1e-4f, 1e-4f});
    const float reach = std::max(radii.x, radii.y);
    const Vector2 inverse{1 / radii.x, 1 / radii.y};
    return {[=, way = Way(degrees)](Vector2 p) {
                const Vector2 q = TurnedBack(p - center, way) * inverse;
                const float slope = (q * inverse).SqrLength();
                if (slope < 1e-6f) return -std::min(radii.x, radii.y);
                const float near = q.SqrLength();
                return (near - std::sqrt(near)) / std::sqrt(slope);
            },
            center - Vector2(reach, reach), center + Vector2(reach, reach)};
}

PictureShape PictureShape::Box(Vector2 center, Vector2 size, float corner, float degrees) {
    corner = std::min({corner, size.x / 2, size.y / 2});
    const Vector2 half = size / 2 - Vector2(corner, corner);
    const float reach = size.Length() / 2;
    const Vector2 around = degrees == 0 ? size / 2 : Vector2(reach, reach);
    return {[=, way = Way(degrees)](Vector2 p) {
                const Vector2 q = TurnedBack(p - center, way);
                const Vector2 out{std::abs(q.x) - half.x, std::abs(q.y) - half.y};
                return Highest(out, {}).Length() + std::min(std::max(out.x, out.y), 0.0f) - corner;
            },
            center - around, center + around};
}

PictureShape PictureShape::Polygon(std::vector<Vector2> corners) {
    Vector2 low = corners.at(0), high = low;
    for (Vector2 corner : corners) {
        low = Lowest(low, corner);
        high = Highest(high, corner);
    }
    return {[corners = std::move(corners)](Vector2 p) {
                float nearest = INFINITY;
                bool inside = false;
                for (size_t i = 0, before = corners.size() - 1; i < corners.size(); before = i++) {
                    const Vector2 a = corners[before], b = corners[i];
                    nearest = std::min(nearest, ToSegment(p, a, b));
                    if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x)
                        inside = !inside;
                }
                return inside ? -nearest : nearest;
            },
            low, high};
}

PictureShape PictureShape::Stroke(std::vector<Vector2> points, float thickness, bool bent) {
    if (bent && points.size() > 2) points = Bent(points);
    Vector2 low = points.at(0), high = low;
    for (Vector2 point : points) {
        low = Lowest(low, point);
        high = Highest(high, point);
    }
    const Vector2 half{thickness / 2, thickness / 2};
    return {[points = std::move(points), half](Vector2 p) {
                float nearest = (p - points[0]).Length();
                for (size_t i = 1; i < points.size(); ++i)
                    nearest = std::min(nearest, ToSegment(p, points[i - 1], points[i]));
                return nearest - half.x;
            },
            low - half, high + half};
}

PictureShape operator|(PictureShape a, PictureShape b) {
    const Vector2 low = Lowest(a.low, b.low), high = Highest(a.high, b.high);
    return {[a = std::move(a.distance), b = std::move(b.distance)](Vector2 p) { return std::min(a(p), b(p)); }, low,
            high};
}

PictureShape operator&(PictureShape a, PictureShape b) {
    const Vector2 low = Highest(a.low, b.low), high = Lowest(a.high, b.high);
    return {[a = std::move(a.distance), b = std::move(b.distance)](Vector2 p) { return std::max(a(p), b(p)); }, low,
            high};
}

PictureShape operator-(PictureShape a, PictureShape b) {
    const Vector2 low = a.low, high = a.high;
    return {[a = std::move(a.distance), b = std::move(b.distance)](Vector2 p) { return std::max(a(p), -b(p)); }, low,
            high};
}

PictureShape PictureShape::Grown(float by) const {
    return {[=, *this](Vector2 p) { return distance(p) - by; }, low - Vector2(by, by), high + Vector2(by, by)};
}

PictureShape PictureShape::Outline(float thickness) const {
    const Vector2 half{thickness / 2, thickness / 2};
    return {[=, *this](Vector2 p) { return std::abs(distance(p)) - half.x; }, low - half, high + half};
}

PictureShape PictureShape::Moved(Vector2 way) const {
    return {[=, *this](Vector2 p) { return distance(p - way); }, low + way, high + way};
}

PictureShape PictureShape::Mirrored() const {
    return {[shape = *this](Vector2 p) { return shape.distance({-p.x, p.y}); }, {-high.x, low.y}, {-low.x, high.y}};
}

PictureMaker::PictureMaker(int width, int height, PictureFill ground)
    : picture(std::make_shared<Texture>(width, height)) {
    uint8_t* pixel = picture->Pixels().data();
    for (int y = 0; y < height; ++y) {
        const ByteColor row(Color::Lerp(ground.low, ground.high, (y + 0.5f) / height));
        for (int x = 0; x < width; ++x, pixel += 4) std::memcpy(pixel, &row, 4);
    }
}

void PictureMaker::Paint(const PictureShape& shape, PictureFill fill, float softness) {
    const int width = picture->Width(), height = picture->Height();
    const float pixel = 2.0f / std::min(width, height);
    const float edge = std::max(softness, pixel);
    const float left = -width * pixel / 2, bottom = -height * pixel / 2;
    const int fromX = std::max(0, int(std::floor((shape.low.x - edge - left) / pixel)));
    const int fromY = std::max(0, int(std::floor((shape.low.y - edge - bottom) / pixel)));
    const int toX = std::min(width, int(std::ceil((shape.high.x + edge - left) / pixel)));
    const int toY = std::min(height, int(std::ceil((shape.high.y + edge - bottom) / pixel)));
    for (int y = fromY; y < toY; ++y) {
        const float pointY = bottom + (y + 0.5f) * pixel;
        const Color color =
            Color::Lerp(fill.low, fill.high, (pointY - shape.low.y) / std::max(shape.high.y - shape.low.y, 1e-6f));
        for (int x = fromX; x < toX;) {
            const float distance = shape.distance({left + (x + 0.5f) * pixel, pointY});
            float cover = std::clamp(0.5f - distance / edge, 0.0f, 1.0f);
            if (softness > 0) cover = cover * cover * (3 - 2 * cover);
            // Far from the edge the next pixels look the same, so they are painted together.
            const int end = std::min(toX, x + std::max(1, int((std::abs(distance) - edge) * 0.6f / pixel)));
            if (cover > 0) Blend(&picture->Pixels()[(size_t(y) * width + x) * 4], end - x, color, cover * color.a);
            x = end;
        }
    }
    picture->Changed();
}

}  // namespace engine
