#include "support/Flicker.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <set>
#include <tuple>

using namespace engine;

namespace {

constexpr float Together = 0.0012f;  // metres between two planes that the renderer can't tell apart
constexpr float Smallest = 0.0008f;  // square metres; nobody notices smaller areas
constexpr float Cell = 8;            // metres a side of the cells in which surfaces are compared
constexpr float Column = 1;          // metres a side of the columns in which IsInside looks upwards

struct Surface {
    Vector3 corners[3];
    Vector3 normal;
    float plane;  // distance of its plane from the origin
    Color color;
    const Material* material;
    const MeshRenderer* owner;
};

// Returns the rest of a triangle after the sides of another one have cut parts off.
class Polygon {
public:
    void Add(Vector3 corner) {
        if (count < std::size(corners)) corners[count++] = corner;
    }
    size_t Size() const { return count; }
    Vector3 operator[](size_t i) const { return corners[i]; }

private:
    Vector3 corners[8];
    size_t count = 0;
};

// Returns the part of a polygon that lies on the inner side of a plane.
Polygon Cut(const Polygon& polygon, Vector3 on, Vector3 inwards) {
    Polygon left;
    for (size_t i = 0; i < polygon.Size(); ++i) {
        const Vector3 a = polygon[i], b = polygon[(i + 1) % polygon.Size()];
        const float from = Vector3::Dot(a - on, inwards), to = Vector3::Dot(b - on, inwards);
        if (from >= 0) left.Add(a);
        if ((from > 0 && to < 0) || (from < 0 && to > 0)) left.Add(a + (b - a) * (from / (from - to)));
    }
    return left;
}

Polygon Overlap(const Surface& a, const Surface& b) {
    Polygon polygon;
    for (const Vector3 corner : a.corners) polygon.Add(corner);
    const Vector3 middle = (b.corners[0] + b.corners[1] + b.corners[2]) / 3;
    for (int i = 0; i < 3 && polygon.Size() > 2; ++i) {
        const Vector3 from = b.corners[i], to = b.corners[(i + 1) % 3];
        Vector3 inwards = Vector3::Cross(b.normal, to - from);
        if (Vector3::Dot(middle - from, inwards) < 0) inwards = -inwards;
        polygon = Cut(polygon, from, inwards);
    }
    return polygon;
}

class Scenery {
public:
    explicit Scenery(const std::vector<MeshRenderer*>& shown) {
        for (const MeshRenderer* each : shown) Add(*each);
        for (int i = 0; i < int(surfaces.size()); ++i)
            if (std::abs(surfaces[i].normal.y) > 1e-4f)
                EachColumn(surfaces[i], [&](auto& column) { column.push_back(i); });
    }

    // Solids are closed, so straight above a point inside one there are more surfaces that face up than down.
    bool IsInside(Vector3 point) const {
        const auto column = columns.find({int(std::floor(point.x / Column)), int(std::floor(point.z / Column))});
        if (column == columns.end()) return false;
        int inside = 0;
        for (const int i : column->second) {
            const Surface& surface = surfaces[i];
            const float height =
                (surface.plane - surface.normal.x * point.x - surface.normal.z * point.z) / surface.normal.y;
            if (height <= point.y) continue;
            bool left = false, right = false;
            for (int k = 0; k < 3; ++k) {
                const Vector3 a = surface.corners[k], b = surface.corners[(k + 1) % 3];
                ((b.x - a.x) * (point.z - a.z) - (b.z - a.z) * (point.x - a.x) > 0 ? left : right) = true;
            }
            if (left != right) inside += surface.normal.y > 0 ? 1 : -1;
        }
        return inside > 0;
    }

    std::vector<Surface> surfaces;

private:
    void Add(const MeshRenderer& shown) {
        if (!shown.mesh || !shown.Enabled()) return;
        const Mesh& mesh = *shown.mesh;
        const Matrix4& place = shown.transform.LocalToWorld();
        size_t part = 0;
        for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
            while (part < mesh.partStarts.size() && mesh.partStarts[part] <= i) ++part;
            const Material* material = part < shown.materials.size() ? shown.materials[part].get() : nullptr;
            if (material && (material->transparent || material->additive)) continue;
            Surface surface{};
            for (int k = 0; k < 3; ++k) surface.corners[k] = place.Point(mesh.vertices[mesh.triangles[i + k]]);
            const Vector3 across =
                Vector3::Cross(surface.corners[1] - surface.corners[0], surface.corners[2] - surface.corners[0]);
            if (across.Length() < Smallest) continue;
            surface.normal = across.Normalized();
            surface.plane = Vector3::Dot(surface.normal, surface.corners[0]);
            if (!mesh.colors.empty()) surface.color = mesh.colors[mesh.triangles[i]];
            if (material) surface.color = surface.color * material->color;
            surface.material = material;
            surface.owner = &shown;
            surfaces.push_back(surface);
        }
    }
    template <class F> void EachColumn(const Surface& surface, F visit) {
        Bounds bounds{surface.corners[0], {}};
        bounds.Encapsulate(surface.corners[1]);
        bounds.Encapsulate(surface.corners[2]);
        for (int x = int(std::floor(bounds.Min().x / Column)); x <= int(std::floor(bounds.Max().x / Column)); ++x)
            for (int z = int(std::floor(bounds.Min().z / Column)); z <= int(std::floor(bounds.Max().z / Column)); ++z)
                visit(columns[{x, z}]);
    }

    std::map<std::pair<int, int>, std::vector<int>> columns;
};

bool LookAlike(const Surface& a, const Surface& b) {
    const auto texture = [](const Surface& surface) {
        return surface.material ? surface.material->texture.get() : nullptr;
    };
    const auto glow = [](const Surface& surface) { return surface.material ? surface.material->glow : Color::Black; };
    const auto differ = [](Color one, Color other) {
        return std::abs(one.r - other.r) + std::abs(one.g - other.g) + std::abs(one.b - other.b) > 0.06f;
    };
    return texture(a) == texture(b) && !differ(a.color, b.color) && !differ(glow(a), glow(b));
}

std::string NameOf(Color color) {
    char text[8];
    std::snprintf(text, sizeof text, "%02X%02X%02X", int(color.r * 255), int(color.g * 255), int(color.b * 255));
    return text;
}

}  // namespace

std::vector<Flicker> FindFlicker(const std::vector<MeshRenderer*>& shown) {
    const Scenery scenery(shown);
    const auto& surfaces = scenery.surfaces;
    // Groups of surfaces that face the same way within one cell, sorted by their planes.
    using Key = std::tuple<int, int, int, int, int, int>;
    std::map<Key, std::vector<int>> groups;
    for (int i = 0; i < int(surfaces.size()); ++i) {
        const Surface& surface = surfaces[i];
        Bounds bounds{surface.corners[0], {}};
        bounds.Encapsulate(surface.corners[1]);
        bounds.Encapsulate(surface.corners[2]);
        const Vector3 low = bounds.Min() / Cell, high = bounds.Max() / Cell;
        const auto whole = [](float value) { return int(std::floor(value)); };
        const auto step = [](float value) { return int(std::lround(value * 50)); };
        for (int x = whole(low.x); x <= whole(high.x); ++x)
            for (int y = whole(low.y); y <= whole(high.y); ++y)
                for (int z = whole(low.z); z <= whole(high.z); ++z)
                    groups[{step(surface.normal.x), step(surface.normal.y), step(surface.normal.z), x, y, z}].push_back(
                        i);
    }

    std::map<std::tuple<const Mesh*, const Mesh*, std::string, int, int>, Flicker> found;
    std::set<std::pair<int, int>> compared;
    for (auto& [key, group] : groups) {
        std::ranges::sort(group, {}, [&](int i) { return surfaces[i].plane; });
        for (size_t i = 0; i < group.size(); ++i)
            for (size_t k = i + 1;
                 k < group.size() && surfaces[group[k]].plane - surfaces[group[i]].plane < 10 * Together; ++k) {
                const Surface &a = surfaces[group[i]], &b = surfaces[group[k]];
                if (LookAlike(a, b) || Vector3::Dot(a.normal, b.normal) < 0.99999f) continue;
                // Far from the origin, small errors of the normals shift `plane`, so the real distance is checked.
                if (std::abs(Vector3::Dot(a.normal, b.corners[0] - a.corners[0])) > Together) continue;
                const Polygon polygon = Overlap(a, b);
                if (polygon.Size() < 3) continue;
                float area = 0;
                Vector3 middle;
                for (size_t c = 0; c < polygon.Size(); ++c) {
                    middle += polygon[c] / float(polygon.Size());
                    if (c > 1)
                        area += Vector3::Cross(polygon[c - 1] - polygon[0], polygon[c] - polygon[0]).Length() / 2;
                }
                if (area < Smallest || !compared.emplace(std::minmax(group[i], group[k])).second) continue;
                if (scenery.IsInside(middle + a.normal * 0.004f + Vector3(0.0003f, 0, 0.0007f))) continue;
                const Vector3 inFirst = a.owner->transform.InverseTransformPoint(middle);
                Flicker& entry =
                    found[{a.owner->mesh.get(), b.owner->mesh.get(), NameOf(a.color) + "/" + NameOf(b.color),
                           int(std::lround(inFirst.y * 2)), int(std::lround(a.normal.y))}];
                entry.things = a.owner->Name() + " and " + b.owner->Name();
                entry.colors = NameOf(a.color) + " and " + NameOf(b.color);
                if (area > entry.area) {
                    entry.place = middle;
                    entry.facing = a.normal;
                }
                entry.area = std::max(entry.area, area);
            }
    }
    std::vector<Flicker> all;
    for (auto& [key, flicker] : found) all.push_back(flicker);
    std::ranges::sort(all, std::ranges::greater(), &Flicker::area);
    return all;
}
