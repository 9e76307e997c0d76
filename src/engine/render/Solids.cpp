#include "engine/render/Solids.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

namespace engine::Solids {

namespace {

float Smallest(Vector3 v) { return std::min({v.x, v.y, v.z}); }
Vector3 AtLeastThin(Vector3 size) { return Vector3::Max(size, {1e-3f, 1e-3f, 1e-3f}); }

float EdgeFor(Vector3 size, float edge) {
    if (edge >= 0) return edge;
    return std::min(0.07f * std::cbrt(size.x * size.y * size.z), 0.35f * Smallest(size));
}

// Returns how many flat pieces a rounded edge is made of.
int EdgeSteps(float radius) { return radius < 0.035f ? 1 : radius < 0.12f ? 2 : 3; }

// Returns how many corners a circle gets: a multiple of four, so that it reaches its full width and depth.
int CircleSteps(float radius) {
    return 4 * int(std::ceil(std::clamp((3.2f + 15 * std::sqrt(radius)) / 4, 2.0f, 8.0f)));
}

// Collects triangles. Equal vertices are merged, and the normals decide which side of a triangle is the front.
class Builder {
public:
    Mesh mesh;

    explicit Builder(size_t vertices = 24) {  // `vertices`: a guess of how many will be needed
        mesh.vertices.reserve(vertices);
        mesh.normals.reserve(vertices);
        mesh.triangles.reserve(vertices * 6);
    }
    uint32_t Vertex(Vector3 position, Vector3 normal) {
        for (size_t i = mesh.vertices.size(); i-- > 0;)
            if (mesh.vertices[i] == position && (mesh.normals[i] - normal).SqrLength() < 1e-6f) return uint32_t(i);
        mesh.vertices.push_back(position);
        mesh.normals.push_back(normal);
        return uint32_t(mesh.vertices.size() - 1);
    }
    void Triangle(uint32_t a, uint32_t b, uint32_t c) {
        if (a == b || b == c || c == a) return;
        const Vector3 front = Vector3::Cross(mesh.vertices[b] - mesh.vertices[a], mesh.vertices[c] - mesh.vertices[a]);
        if (Vector3::Dot(front, mesh.normals[a] + mesh.normals[b] + mesh.normals[c]) < 0) std::swap(b, c);
        mesh.triangles.insert(mesh.triangles.end(), {a, b, c});
    }
    void Quad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
        Triangle(a, b, c);
        Triangle(a, c, d);
    }
};

// Makes a convex body with flat faces, three of which meet at each corner. The corners are moved inwards by the radius;
// the surface is everything at the distance `radius` from that smaller body.
Mesh RoundedBody(const std::vector<Vector3>& corners, const std::vector<std::vector<int>>& faces, float radius) {
    std::vector<Vector3> normals;
    Vector3 middle;
    for (Vector3 corner : corners) middle += corner / float(corners.size());
    for (auto& face : faces) {
        const Vector3 a = corners[face[0]];
        const Vector3 normal = Vector3::Cross(corners[face[1]] - a, corners[face[2]] - a).Normalized();
        normals.push_back(Vector3::Dot(normal, a - middle) < 0 ? -normal : normal);
    }
    int steps = EdgeSteps(radius);
    std::vector<Vector3> inner(corners.size());
    std::vector<std::array<int, 3>> around(corners.size());
    for (int corner = 0; corner < int(corners.size()); ++corner) {
        int found = 0;
        for (int face = 0; face < int(faces.size()); ++face)
            if (std::ranges::count(faces[face], corner)) around[corner].at(found++) = face;
        const auto [f, g, h] = around[corner];
        const Vector3 gh = Vector3::Cross(normals[g], normals[h]), hf = Vector3::Cross(normals[h], normals[f]),
                      fg = Vector3::Cross(normals[f], normals[g]);
        inner[corner] = corners[corner] - (gh + hf + fg) * (radius / Vector3::Dot(normals[f], gh));
        // Edges sharper than those of a box turn further, so they need more pieces.
        for (auto [a, b] : {std::pair(f, g), {g, h}, {h, f}})
            steps = std::max(steps, int(std::ceil(Vector3::Angle(normals[a], normals[b]) / 95)));
    }
    // Each rounded corner is a piece of a ball.
    Builder builder(corners.size() * (radius > 0 ? size_t(steps + 1) * size_t(steps + 2) / 2 : 3));
    auto vertex = [&](int corner, Vector3 normal) { return builder.Vertex(inner[corner] + normal * radius, normal); };

    for (int face = 0; face < int(faces.size()); ++face) {
        const auto& ring = faces[face];
        for (size_t i = 2; i < ring.size(); ++i)
            builder.Triangle(vertex(ring[0], normals[face]), vertex(ring[i - 1], normals[face]),
                             vertex(ring[i], normals[face]));
        if (radius <= 0) continue;  // sharp edges
        for (size_t i = 0; i < ring.size(); ++i) {
            const int a = ring[i], b = ring[(i + 1) % ring.size()];
            // Finds the other face along this edge. Each edge is done once.
            for (int other : around[a]) {
                if (other <= face || !std::ranges::count(around[b], other)) continue;
                for (int step = 0; step < steps; ++step) {
                    const Vector3 from = Vector3::Slerp(normals[face], normals[other], float(step) / steps);
                    const Vector3 to = Vector3::Slerp(normals[face], normals[other], float(step + 1) / steps);
                    builder.Quad(vertex(a, from), vertex(b, from), vertex(b, to), vertex(a, to));
                }
            }
        }
    }
    for (int corner = 0; corner < int(corners.size()) && radius > 0; ++corner) {
        const auto [f, g, h] = around[corner];
        const Vector3 a = normals[f], b = normals[g], c = normals[h];
        // Returns a point of the triangle on the ball, counted in steps from a towards b and c. Its sides match the
        // rounded edges.
        auto point = [&](int towardsB, int towardsC) {
            const float u = float(towardsB) / steps, v = float(towardsC) / steps;
            if (towardsC == 0) return vertex(corner, Vector3::Slerp(a, b, u));
            if (towardsB == 0) return vertex(corner, Vector3::Slerp(a, c, v));
            if (towardsB + towardsC == steps) return vertex(corner, Vector3::Slerp(b, c, v));
            return vertex(corner, (a * (1 - u - v) + b * u + c * v).Normalized());
        };
        for (int i = 0; i < steps; ++i)
            for (int j = 0; i + j < steps; ++j) {
                builder.Triangle(point(i, j), point(i + 1, j), point(i, j + 1));
                if (i + j + 2 <= steps) builder.Triangle(point(i + 1, j), point(i + 1, j + 1), point(i, j + 1));
            }
    }
    return std::move(builder.mesh);
}

// A rectangle that is cut along all sides of its openings, so that each cell is either full or empty.
struct Cells {
    std::vector<float> xs, ys;  // where the cuts are

    Cells(Vector2 size, std::span<const Rect> openings) : openings(openings) {
        xs = {-size.x / 2, size.x / 2};
        ys = {-size.y / 2, size.y / 2};
        for (const Rect& opening : openings) {
            for (float x : {opening.x, opening.x + opening.width}) xs.push_back(std::clamp(x, xs[0], xs[1]));
            for (float y : {opening.y, opening.y + opening.height}) ys.push_back(std::clamp(y, ys[0], ys[1]));
        }
        for (auto* cuts : {&xs, &ys}) {
            std::ranges::sort(*cuts);
            const auto same = std::ranges::unique(*cuts, [](float a, float b) { return b - a < 1e-4f; });
            cuts->erase(same.begin(), same.end());
        }
    }
    int Columns() const { return int(xs.size()) - 1; }
    int Rows() const { return int(ys.size()) - 1; }
    bool IsFull(int column, int row) const {
        if (column < 0 || row < 0 || column >= Columns() || row >= Rows()) return false;
        const Vector2 middle{(xs[column] + xs[column + 1]) / 2, (ys[row] + ys[row + 1]) / 2};
        return std::ranges::none_of(openings, [&](const Rect& opening) { return opening.Contains(middle); });
    }

private:
    std::span<const Rect> openings;
};

// A point of a profile that is turned round an axis: distance from the axis, height, and the normal there.
struct ProfilePoint {
    Vector2 position, normal;
};

// Turns a profile round the y axis. `depth` stretches the circles along z. A closed profile joins its last point to the
// first.
Mesh Turn(const std::vector<ProfilePoint>& profile, int around, float depth, bool closed = false) {
    Mesh mesh;
    mesh.vertices.reserve(profile.size() * size_t(around));
    mesh.normals.reserve(profile.size() * size_t(around));
    mesh.triangles.reserve(profile.size() * size_t(around) * 6);
    std::vector<uint32_t> first;  // number of the first vertex of each point; points on the axis have only one
    first.reserve(profile.size());
    auto onAxis = [&](size_t i) { return profile[i].position.x < 1e-5f; };
    for (size_t i = 0; i < profile.size(); ++i) {
        first.push_back(uint32_t(mesh.vertices.size()));
        for (int k = 0; k < (onAxis(i) ? 1 : around); ++k) {
            const float angle = 2 * Pi * k / around, x = std::cos(angle), z = std::sin(angle);
            const auto [p, n] = profile[i];
            mesh.vertices.push_back({p.x * x, p.y, p.x * z * depth});
            mesh.normals.push_back(Vector3(n.x * x, n.y, n.x * z / depth).Normalized());
        }
    }
    for (size_t i = 0; i + (closed ? 0 : 1) < profile.size(); ++i) {
        const size_t next = (i + 1) % profile.size();
        for (int k = 0; k < around; ++k) {
            const int beside = (k + 1) % around;
            const uint32_t a = first[i] + (onAxis(i) ? 0 : k), b = first[i] + (onAxis(i) ? 0 : beside);
            const uint32_t c = first[next] + (onAxis(next) ? 0 : k), d = first[next] + (onAxis(next) ? 0 : beside);
            if (a != b) mesh.triangles.insert(mesh.triangles.end(), {a, c, b});
            if (c != d) mesh.triangles.insert(mesh.triangles.end(), {b, c, d});
        }
    }
    return mesh;
}

void AddArc(std::vector<ProfilePoint>& profile, Vector2 center, float radius, float fromDegrees, float toDegrees,
            int steps) {
    for (int i = 0; i <= steps; ++i) {
        const float angle = (fromDegrees + (toDegrees - fromDegrees) * i / steps) * DegreesToRadians;
        Vector2 normal{std::cos(angle), std::sin(angle)};
        if (std::abs(normal.x) < 1e-5f) normal.x = 0;
        profile.push_back({center + normal * radius, normal});
    }
}

// Rounds the corners of a profile that begins and ends on the axis.
std::vector<ProfilePoint> Rounded(const std::vector<Vector2>& points, float edge) {
    std::vector<ProfilePoint> profile;
    auto normalTo = [](Vector2 way) { return Vector2(way.y, -way.x).Normalized(); };
    for (size_t i = 0; i < points.size(); ++i) {
        const Vector2 point = points[i];
        // At its ends the profile goes on as its own mirror image.
        const Vector2 before = i > 0 ? points[i - 1] : Vector2(-points[1].x, points[1].y);
        const Vector2 after = i + 1 < points.size() ? points[i + 1] : Vector2(-before.x, before.y);
        const Vector2 in = point - before, out = after - point;
        const Vector2 from = normalTo(in), to = normalTo(out);
        const float turn = Vector2::SignedAngle(from, to);
        if (std::abs(turn) < 1) {
            profile.push_back({point, from});
            continue;
        }
        const float tangent = std::tan(std::abs(turn) * 0.5f * DegreesToRadians);
        const float cut = std::min({edge * tangent, in.Length() * 0.49f, out.Length() * 0.49f});
        const float radius = cut / tangent, side = turn > 0 ? 1 : -1;
        const Vector2 center = point - in.Normalized() * cut - from * (radius * side);
        // An even number of steps, so that one point of a tip lies on the axis.
        const bool tip = i == 0 || i + 1 == points.size();
        const int steps = tip ? 4 : std::max(EdgeSteps(radius), int(std::abs(turn) / 60));
        const float angle = std::atan2(from.y, from.x);
        for (int step = 0; step <= steps; ++step) {
            if (tip && (i == 0 ? step < steps / 2 : step > steps / 2)) continue;
            const float now = angle + turn * DegreesToRadians * step / steps;
            const Vector2 normal{std::cos(now), std::sin(now)};
            ProfilePoint next{center + normal * (radius * side), normal};
            if (tip && step == steps / 2) next = {{0, next.position.y}, {0, i == 0 ? -1.0f : 1.0f}};
            profile.push_back(next);
        }
    }
    return profile;
}

Mesh RoundBody(std::vector<Vector2> points, float edge, float depth) {
    float widest = 0;
    for (Vector2 point : points) widest = std::max(widest, point.x);
    if (points.front().x > 0) points.insert(points.begin(), {0, points.front().y});
    if (points.back().x > 0) points.push_back({0, points.back().y});
    return Turn(Rounded(points, edge), CircleSteps(widest * std::max(1.0f, depth)), depth);
}

}  // namespace

Mesh Box(Vector3 size, float edge, Vector2 top) {
    size = AtLeastThin(size);
    const Vector3 h = size * 0.5f;
    const Vector2 t{h.x * std::max(top.x, 0.01f), h.z * std::max(top.y, 0.01f)};
    edge = std::min(EdgeFor(size, edge), 0.49f * std::min({size.x, size.y, size.z, 2 * t.x, 2 * t.y}));
    return RoundedBody({{-h.x, -h.y, -h.z},
                        {h.x, -h.y, -h.z},
                        {h.x, -h.y, h.z},
                        {-h.x, -h.y, h.z},
                        {-t.x, h.y, -t.y},
                        {t.x, h.y, -t.y},
                        {t.x, h.y, t.y},
                        {-t.x, h.y, t.y}},
                       {{0, 1, 2, 3}, {4, 5, 6, 7}, {0, 1, 5, 4}, {1, 2, 6, 5}, {2, 3, 7, 6}, {3, 0, 4, 7}}, edge);
}

Mesh Frame(Vector3 size, std::span<const Rect> openings, float edge) {
    size = AtLeastThin(size);
    const Cells cells({size.x, size.y}, openings);
    edge = std::min(EdgeFor(size, edge), 0.49f * size.z);
    for (auto* cuts : {&cells.xs, &cells.ys})
        for (size_t i = 1; i < cuts->size(); ++i) edge = std::min(edge, 0.45f * ((*cuts)[i] - (*cuts)[i - 1]));
    const int steps = edge > 0 ? EdgeSteps(edge) : 0;

    // Faces end one radius before each rim. From there the edges bend round it; they meet in a mitre.
    auto inwards = [&](int column, int row) {
        Vector2 way;
        for (int x : {-1, 0})
            for (int y : {-1, 0})
                if (cells.IsFull(column + x, row + y)) way += {x + 0.5f, y + 0.5f};
        return Vector2(way.x > 0 ? 1 : way.x < 0 ? -1 : 0, way.y > 0 ? 1 : way.y < 0 ? -1 : 0);
    };
    // `bend` goes from 0, in the face, to 1, on the rim.
    auto point = [&](int column, int row, float side, float bend) {
        const Vector2 place =
            Vector2(cells.xs[column], cells.ys[row]) + inwards(column, row) * (edge * (1 - std::sin(bend * Pi / 2)));
        return Vector3(place.x, place.y, side * (size.z / 2 - edge + edge * std::cos(bend * Pi / 2)));
    };
    Builder builder;
    auto addRim = [&](int column, int row, int nextColumn, int nextRow, Vector3 out) {
        std::vector<std::pair<float, float>> bends;
        for (int i = 0; i <= steps; ++i) bends.emplace_back(1.0f, steps ? float(i) / steps : 1);
        for (int i = steps; i >= 0; --i) bends.emplace_back(-1.0f, steps ? float(i) / steps : 1);
        for (size_t i = 1; i < bends.size(); ++i) {
            auto vertex = [&](int x, int y, std::pair<float, float> at) {
                const auto [side, bend] = at;
                const Vector3 normal = out * std::sin(bend * Pi / 2) + Vector3(0, 0, side * std::cos(bend * Pi / 2));
                return builder.Vertex(point(x, y, side, bend), normal);
            };
            builder.Quad(vertex(column, row, bends[i - 1]), vertex(nextColumn, nextRow, bends[i - 1]),
                         vertex(nextColumn, nextRow, bends[i]), vertex(column, row, bends[i]));
        }
    };
    for (int x = 0; x < cells.Columns(); ++x)
        for (int y = 0; y < cells.Rows(); ++y) {
            if (!cells.IsFull(x, y)) continue;
            for (float side : {1.0f, -1.0f}) {
                auto vertex = [&](int column, int row) {
                    return builder.Vertex(point(column, row, side, 0), {0, 0, side});
                };
                builder.Quad(vertex(x, y), vertex(x + 1, y), vertex(x + 1, y + 1), vertex(x, y + 1));
            }
            if (!cells.IsFull(x - 1, y)) addRim(x, y, x, y + 1, {-1, 0, 0});
            if (!cells.IsFull(x + 1, y)) addRim(x + 1, y, x + 1, y + 1, {1, 0, 0});
            if (!cells.IsFull(x, y - 1)) addRim(x, y, x + 1, y, {0, -1, 0});
            if (!cells.IsFull(x, y + 1)) addRim(x, y + 1, x + 1, y + 1, {0, 1, 0});
        }
    return std::move(builder.mesh);
}

std::vector<Rect> Around(Vector2 size, std::span<const Rect> openings) {
    const Cells cells(size, openings);
    std::vector<Rect> found;
    std::vector<bool> done(size_t(cells.Columns()) * cells.Rows());
    auto isLeft = [&](int x, int y) { return cells.IsFull(x, y) && !done[size_t(y) * cells.Columns() + x]; };
    for (int x = 0; x < cells.Columns(); ++x)
        for (int y = 0; y < cells.Rows(); ++y) {
            if (!isLeft(x, y)) continue;
            int top = y + 1, right = x + 1;
            while (top < cells.Rows() && isLeft(x, top)) ++top;
            auto isColumnLeft = [&] {
                for (int row = y; row < top; ++row)
                    if (!isLeft(right, row)) return false;
                return true;
            };
            while (right < cells.Columns() && isColumnLeft()) ++right;
            for (int row = y; row < top; ++row)
                for (int column = x; column < right; ++column) done[size_t(row) * cells.Columns() + column] = true;
            found.push_back({cells.xs[x], cells.ys[y], cells.xs[right] - cells.xs[x], cells.ys[top] - cells.ys[y]});
        }
    return found;
}

Mesh Wedge(Vector3 size, float edge, float ridge) {
    size = AtLeastThin(size);
    const Vector3 h = size * 0.5f;
    const float z = std::clamp(ridge, -0.5f, 0.5f) * size.z;
    const float round = size.z + std::hypot(size.y, h.z - z) + std::hypot(size.y, h.z + z);
    // The edge can't be rounder than the circle that fits into the triangular side.
    edge = std::min({EdgeFor(size, edge), 0.8f * size.y * size.z / round, 0.49f * size.x});
    return RoundedBody(
        {{-h.x, -h.y, -h.z}, {h.x, -h.y, -h.z}, {h.x, -h.y, h.z}, {-h.x, -h.y, h.z}, {-h.x, h.y, z}, {h.x, h.y, z}},
        {{0, 1, 2, 3}, {0, 1, 5, 4}, {2, 3, 4, 5}, {0, 3, 4}, {1, 2, 5}}, edge);
}

Mesh Ball(Vector3 size) {
    size = AtLeastThin(size);
    const int around = CircleSteps(std::max({size.x, size.y, size.z}) * 0.5f);
    std::vector<ProfilePoint> profile;
    AddArc(profile, {}, 0.5f, -90, 90, around / 2);
    Mesh ball;
    ball.Append(Turn(profile, around, 1), {}, size);
    return ball;
}

Mesh Cylinder(Vector3 size, float edge) {
    size = AtLeastThin(size);
    return RoundBody({{size.x / 2, -size.y / 2}, {size.x / 2, size.y / 2}}, EdgeFor(size, edge), size.z / size.x);
}

Mesh Cone(Vector3 size, float edge, float top) {
    size = AtLeastThin(size);
    return RoundBody({{size.x / 2, -size.y / 2}, {std::max(top, 0.0f) * size.x / 2, size.y / 2}}, EdgeFor(size, edge),
                     size.z / size.x);
}

Mesh Capsule(float width, float height) {
    const float radius = std::max(width, 1e-3f) / 2, straight = std::max(height / 2 - radius, 0.0f);
    const int around = CircleSteps(radius);
    std::vector<ProfilePoint> profile;
    AddArc(profile, {0, -straight}, radius, -90, 0, around / 4);
    if (straight == 0) profile.pop_back();
    AddArc(profile, {0, straight}, radius, 0, 90, around / 4);
    return Turn(profile, around, 1);
}

Mesh Torus(float width, float thickness) {
    thickness = std::clamp(thickness, 1e-3f, std::max(width, 2e-3f) * 0.5f);
    const int around = CircleSteps(thickness / 2);
    std::vector<ProfilePoint> profile;
    AddArc(profile, {(width - thickness) / 2, 0}, thickness / 2, -180, 180, around);
    profile.pop_back();
    // A thin ring, such as a steering wheel, shows its corners most, so it gets more of them.
    const bool shows = thickness < width / 6 && width > 0.25f;
    return Turn(profile, CircleSteps(shows ? std::max(width, 0.8f) : width), 1, true);
}

Mesh Lathe(std::span<const Vector2> points, float edge) {
    if (points.size() < 2) return {};
    Vector2 low = points[0], high = points[0];
    for (Vector2 point : points) {
        low.y = std::min(low.y, point.y);
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    const Vector3 size = AtLeastThin({2 * high.x, high.y - low.y, 2 * high.x});
    return RoundBody({points.begin(), points.end()}, EdgeFor(size, edge), 1);
}

Mesh Tube(std::span<const Vector3> points, std::span<const float> thickness) {
    if (points.size() < 2 || thickness.empty()) return {};
    const int last = int(points.size()) - 1;
    // Beyond its ends the tube is taken to go on straight.
    const auto point = [&](int i) {
        return i < 0 ? points[0] * 2 - points[1] : i > last ? points[last] * 2 - points[last - 1] : points[i];
    };
    struct Ring {
        Vector3 center, along;
        // Angle of the surface against the direction of the tube, in radians, where the thickness changes.
        float radius, lean = 0;
    };
    std::vector<Ring> rings;
    for (int i = 0; i < last; ++i) {
        const Vector3 a = point(i - 1), b = point(i), c = point(i + 1), d = point(i + 2);
        const Vector3 straight = c - a, square = a * 2 - b * 5 + c * 4 - d, cube = b * 3 - a - c * 3 + d;
        const float bend = std::max(Vector3::Angle(b - a, c - b), Vector3::Angle(c - b, d - c));
        const int pieces = std::clamp(int(std::ceil(bend / 15)), 1, 4);
        for (int step = 0; step < pieces + (i + 1 == last); ++step) {
            const float t = float(step) / pieces, at = (i + t) / last * (thickness.size() - 1);
            const size_t from = size_t(at), next = std::min(from + 1, thickness.size() - 1);
            const float width = thickness[from] + (thickness[next] - thickness[from]) * (at - from);
            rings.push_back({b + (straight * t + square * (t * t) + cube * (t * t * t)) * 0.5f,
                             (straight + square * (2 * t) + cube * (3 * t * t)).Normalized(),
                             std::max(width, 2e-3f) / 2});
        }
    }
    float widest = 0;
    for (size_t i = 0; i < rings.size(); ++i) {
        const Ring &before = rings[i ? i - 1 : 0], &after = rings[std::min(i + 1, rings.size() - 1)];
        const float way = (after.center - before.center).Length();
        rings[i].lean = std::atan2(before.radius - after.radius, std::max(way, 1e-5f));
        widest = std::max(widest, rings[i].radius);
    }

    const int around = CircleSteps(widest), capSteps = std::max(around / 4, 2);
    Mesh mesh;
    uint32_t before = 0;  // first vertex of the previous ring; the tips have a single vertex
    bool wasTip = true;
    const auto add = [&](Vector3 center, Vector3 along, Vector3 side, float radius, float lean) {
        const uint32_t first = uint32_t(mesh.vertices.size());
        const bool tip = radius < 1e-5f, begins = first == 0;
        const Vector3 other = Vector3::Cross(side, along);
        for (int k = 0; k < (tip ? 1 : around); ++k) {
            const float angle = 2 * Pi * k / around;
            const Vector3 out = side * std::cos(angle) + other * std::sin(angle);
            mesh.vertices.push_back(center + out * radius);
            mesh.normals.push_back(tip ? along * (lean > 0 ? 1.0f : -1.0f)
                                       : out * std::cos(lean) + along * std::sin(lean));
        }
        for (int k = 0; k < around && !begins; ++k) {
            const int beside = (k + 1) % around;
            const uint32_t a = before + (wasTip ? 0 : k), b = before + (wasTip ? 0 : beside);
            const uint32_t c = first + (tip ? 0 : k), d = first + (tip ? 0 : beside);
            if (a != b) mesh.triangles.insert(mesh.triangles.end(), {a, c, b});
            if (c != d) mesh.triangles.insert(mesh.triangles.end(), {b, c, d});
        }
        before = first;
        wasTip = tip;
    };
    const Vector3 start = rings[0].along;
    Vector3 side = Vector3::Cross(start, std::abs(start.y) < 0.9f ? Vector3::Up : Vector3::Right).Normalized();
    const auto addCap = [&](const Ring& ring, int fromStep, int toStep) {
        for (int step = fromStep; step <= toStep; ++step) {
            const float angle = Pi / 2 * step / capSteps;
            const float radius = std::abs(step) == capSteps ? 0 : ring.radius * std::cos(angle);
            add(ring.center + ring.along * (ring.radius * std::sin(angle)), ring.along, side, radius, angle);
        }
    };
    addCap(rings.front(), -capSteps, -1);
    for (const Ring& ring : rings) {
        side = (side - ring.along * Vector3::Dot(side, ring.along)).Normalized();
        add(ring.center, ring.along, side, ring.radius, ring.lean);
    }
    addCap(rings.back(), 1, capSteps);
    return mesh;
}

}  // namespace engine::Solids
