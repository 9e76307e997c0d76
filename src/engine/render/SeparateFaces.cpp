#include "engine/render/SeparateFaces.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

namespace engine {

namespace {

using Solid = Model::Solid;
using Shape = Model::Shape;

constexpr float Step = 0.003f;       // metres by which the upper face is raised
constexpr float Together = 0.0021f;  // metres between two planes that count as one

// A flat side of a solid.
struct Face {
    Vector3 middle, normal;
    Vector3 sides[2];  // from the middle to two edges
};

Vector3 AxisOf(const Solid& solid, int axis) {
    Vector3 direction;
    direction[axis] = 1;
    return solid.place.rotation * direction;
}

Face FaceOf(const Solid& solid, int axis, float sign) {
    const int a = (axis + 1) % 3, b = (axis + 2) % 3;
    const Vector3 normal = AxisOf(solid, axis) * sign;
    return {solid.place.position + normal * (solid.size[axis] / 2),
            normal,
            {AxisOf(solid, a) * (solid.size[a] / 2), AxisOf(solid, b) * (solid.size[b] / 2)}};
}

// Returns the flat outer faces that can be moved, as axis and direction.
std::vector<std::pair<int, float>> EndsOf(const Solid& solid) {
    switch (solid.shape) {
        case Shape::Box:
            if (solid.top == Vector2::One) return {{0, -1}, {0, 1}, {1, -1}, {1, 1}, {2, -1}, {2, 1}};
            return {{1, -1}, {1, 1}};
        case Shape::Cylinder:
        case Shape::Cone: return {{1, -1}, {1, 1}};
        case Shape::Wedge:
            if (std::abs(solid.ridge) < 0.5f) return {{0, -1}, {0, 1}, {1, -1}};
            return {{0, -1}, {0, 1}, {1, -1}, {2, solid.ridge < 0 ? -1.0f : 1.0f}};
        default: return {};
    }
}

// Returns a side of a window or door opening, which faces into the opening.
Face SideOf(const Solid& solid, const Rect& opening, int axis, float sign) {
    Solid hole = solid;
    hole.size = {opening.width, opening.height, solid.size.z};
    hole.place.position += solid.place.rotation * Vector3(opening.Center().x, opening.Center().y, 0);
    Face face = FaceOf(hole, axis, sign);
    face.normal = -face.normal;
    return face;
}

std::vector<Face> FacesOf(const Solid& solid) {
    std::vector<Face> faces;
    for (const auto& [axis, sign] : EndsOf(solid)) faces.push_back(FaceOf(solid, axis, sign));
    for (const Rect& opening : solid.openings)
        for (const int axis : {0, 1})
            for (const float sign : {-1.0f, 1.0f}) faces.push_back(SideOf(solid, opening, axis, sign));
    return faces;
}

bool LookAlike(const Solid& a, const Solid& b) {
    return a.color == b.color && a.pattern == b.pattern && a.glow == b.glow;
}

// Returns whether both faces lie in one plane, face the same way and overlap.
bool Share(const Face& a, const Face& b) {
    if (Vector3::Dot(a.normal, b.normal) < 0.9999f) return false;
    const Vector3 apart = b.middle - a.middle;
    if (std::abs(Vector3::Dot(apart, a.normal)) > Together) return false;
    for (const Face* face : {&a, &b})
        for (const Vector3 side : face->sides) {
            const Vector3 way = side.Normalized();
            float reach = 0;
            for (const Vector3 other : {a.sides[0], a.sides[1], b.sides[0], b.sides[1]})
                reach += std::abs(Vector3::Dot(other, way));
            if (std::abs(Vector3::Dot(apart, way)) > reach - 0.001f) return false;
        }
    return true;
}

}  // namespace

std::vector<Solid> WithSeparateFaces(std::vector<Solid> solids) {
    // Goes from the largest solid to the smallest; each is raised above the larger ones that it meets.
    std::vector<size_t> order(solids.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) {
        const auto volume = [](const Solid& solid) { return solid.size.x * solid.size.y * solid.size.z; };
        return volume(solids[a]) > volume(solids[b]) * 1.0001f;
    });
    std::vector<std::pair<const Solid*, Face>> larger;
    for (const size_t i : order) {
        Solid& solid = solids[i];
        if (solid.glass) continue;
        // Returns by how many metres a face has to be raised.
        const auto rise = [&](Face face) {
            float metres = 0;
            for (int round = 0; round < 4; ++round) {
                if (std::none_of(larger.begin(), larger.end(), [&](auto& other) {
                        return !LookAlike(*other.first, solid) && Share(other.second, face);
                    }))
                    break;
                metres += Step;
                face.middle += face.normal * Step;
            }
            return metres;
        };
        for (const auto& [axis, sign] : EndsOf(solid)) {
            const Face face = FaceOf(solid, axis, sign);
            const float metres = rise(face);
            solid.size[axis] += metres;
            solid.place.position += face.normal * (metres / 2);
        }
        for (Rect& opening : solid.openings) {
            const float left = rise(SideOf(solid, opening, 0, -1)), right = rise(SideOf(solid, opening, 0, 1));
            const float low = rise(SideOf(solid, opening, 1, -1)), high = rise(SideOf(solid, opening, 1, 1));
            opening = {opening.x + left, opening.y + low, opening.width - left - right, opening.height - low - high};
        }
        for (const Face& face : FacesOf(solid)) larger.push_back({&solid, face});
    }
    return solids;
}

}  // namespace engine
