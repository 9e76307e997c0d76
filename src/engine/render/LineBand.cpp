/*
 * Appends plain triangles, three vertices each and without indices, to a list that the caller
 * owns. The band and the tube walk the points once, build a cross-section at each and join it to
 * the one kept from the point before, so a single point draws nothing. Lift works afterwards on
 * finished vertices and relies on the normals stored in them.
 */
#include "engine/render/LineBand.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {

void AddBand(std::vector<DrawVertex>& triangles, std::span<const BandPoint> points, const Pose& viewer) {
    DrawVertex lastLeft, lastRight;
    for (size_t i = 0; i < points.size(); ++i) {
        const BandPoint& point = points[i];
        // The neighbour's index is clamped to the list, so `in` is zero at the first point and
        // `out` at the last; `way` then follows the one real direction.
        const Vector3 in = (point.position - points[i > 0 ? i - 1 : 0].position).Normalized();
        const Vector3 out = (points[std::min(i + 1, points.size() - 1)].position - point.position).Normalized();
        const Vector3 normal =
            point.facing == Vector3::Zero ? (viewer.position - point.position).Normalized() : point.facing;
        const float part = float(i) / (points.size() - 1);
        const auto add = [&](Vector3 way, float bend) {
            const Vector3 side = Vector3::Cross(normal, way).Normalized() * (point.width * 0.5f / bend);
            const DrawVertex left{point.position - side, normal, {part, 0}, point.color};
            const DrawVertex right{point.position + side, normal, {part, 1}, point.color};
            if (i > 0) triangles.insert(triangles.end(), {lastLeft, right, lastRight, lastLeft, left, right});
            lastLeft = left;
            lastRight = right;
        };
        // The outer edge must reach further out at a bend, so that the band keeps its width. Where the band turns back,
        // the edge would reach too far: there both parts end square.
        const Vector3 way = (in + out).Normalized();
        // The cosine of half the angle by which the band turns. At a right angle it is 0.707, so a
        // band 0.1 wide reaches 0.071 to each side instead of 0.05. The limit of 0.5 stands for a
        // turn of 120 degrees, where the edge reaches twice as far.
        const float bend = Vector3::Dot(way, in == Vector3::Zero ? out : in);
        if (bend >= 0.5f) {
            add(way, bend);
        } else {
            add(in, 1);
            add(out, 1);
        }
    }
}

void Lift(std::vector<DrawVertex>& mark, const Pose& viewer, float metres) {
    for (DrawVertex& vertex : mark) {
        const Vector3 way = viewer.position - vertex.position;
        const float height = Vector3::Dot(way, vertex.normal);
        // Going the share metres / height of the way to the viewer raises the vertex by exactly
        // `metres` along its normal: 0.01 at a height of 2 is 0.005 of the way. The cap of half
        // the way keeps the mark in front of a very close viewer.
        if (height > 0) vertex.position += way * std::min(metres / height, 0.5f);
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
        // Along the tube too little of `across` is left to normalise, as in the first ring of an
        // upright tube, which starts from Up.
        if (across.SqrLength() < 1e-4f) across = Vector3::Cross(way, Vector3::Right);
        across = across.Normalized();
        const Vector3 beside = Vector3::Cross(across, way);
        // The ninth vertex lies on the first but has 1 instead of 0 as its texture coordinate, so
        // that the texture closes round the tube.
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
    // Made at the first call and then shared by all callers: a change to it shows on everything
    // that uses it.
    static const MaterialRef material = [] {
        auto plain = std::make_shared<Material>("Plain");
        plain->unlit = plain->transparent = plain->twoSided = true;
        return plain;
    }();
    return material;
}

}  // namespace engine
