#include "engine/render/LineBand.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {

void AddBand(std::vector<DrawVertex>& triangles, std::span<const BandPoint> points, const Pose& viewer) {
    Vector3 lastLeft, lastRight, lastNormal;
    for (size_t i = 0; i < points.size(); ++i) {
        const BandPoint& point = points[i];
        const Vector3 in = (point.position - points[i > 0 ? i - 1 : 0].position).Normalized();
        const Vector3 out = (points[std::min(i + 1, points.size() - 1)].position - point.position).Normalized();
        const Vector3 way = (in + out).Normalized();
        const Vector3 normal =
            point.facing == Vector3::Zero ? (viewer.position - point.position).Normalized() : point.facing;
        // The outer edge must reach further out at a bend, so that the band keeps its width.
        const float bend = std::max(0.5f, Vector3::Dot(way, in == Vector3::Zero ? out : in));
        const Vector3 side = Vector3::Cross(normal, way).Normalized() * (point.width * 0.5f / bend);
        const Vector3 left = point.position - side, right = point.position + side;
        if (i > 0) {
            const float from = float(i - 1) / (points.size() - 1), to = float(i) / (points.size() - 1);
            const Color before = points[i - 1].color;
            const DrawVertex a{lastLeft, lastNormal, {from, 0}, before}, b{lastRight, lastNormal, {from, 1}, before};
            const DrawVertex c{right, normal, {to, 1}, point.color}, d{left, normal, {to, 0}, point.color};
            triangles.insert(triangles.end(), {a, c, b, a, d, c});
        }
        lastLeft = left;
        lastRight = right;
        lastNormal = normal;
    }
}

void AddTube(std::vector<DrawVertex>& triangles, std::span<const BandPoint> points) {
    constexpr int sides = 8;
    std::array<DrawVertex, sides + 1> last, ring;
    Vector3 across = Vector3::Up;
    for (size_t i = 0; i < points.size(); ++i) {
        const BandPoint& point = points[i];
        const Vector3 way =
            (points[std::min(i + 1, points.size() - 1)].position - points[i > 0 ? i - 1 : 0].position).Normalized();
        // Each ring is turned as little as possible against the one before, so that the tube isn't twisted.
        across = across - way * Vector3::Dot(across, way);
        if (across.SqrLength() < 1e-4f) across = Vector3::Cross(way, Vector3::Right);
        across = across.Normalized();
        const Vector3 beside = Vector3::Cross(across, way);
        for (int side = 0; side <= sides; ++side) {
            const float angle = float(side) * 2 * Pi / sides;
            const Vector3 normal = across * std::cos(angle) + beside * std::sin(angle);
            const Vector2 place(float(i) / float(points.size() - 1), float(side) / sides);
            ring[size_t(side)] = {point.position + normal * (point.width / 2), normal, place, point.color};
        }
        for (size_t side = 0; i > 0 && side < sides; ++side)
            triangles.insert(triangles.end(), {last[side], ring[side + 1], last[side + 1],  //
                                               last[side], ring[side], ring[side + 1]});
        last = ring;
    }
}

void AddQuad(std::vector<DrawVertex>& triangles, const Vector3 (&corners)[4], Rect part, Color color, Vector3 normal) {
    const DrawVertex a{corners[0], normal, {part.x, part.y}, color};
    const DrawVertex b{corners[1], normal, {part.x, part.y + part.height}, color};
    const DrawVertex c{corners[2], normal, {part.x + part.width, part.y + part.height}, color};
    const DrawVertex d{corners[3], normal, {part.x + part.width, part.y}, color};
    triangles.insert(triangles.end(), {a, b, c, a, c, d});
}

MaterialRef PlainMaterial() {
    static const MaterialRef material = [] {
        auto plain = std::make_shared<Material>("Plain");
        plain->unlit = plain->transparent = plain->twoSided = true;
        return plain;
    }();
    return material;
}

}  // namespace engine
