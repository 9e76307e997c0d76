#include "modes/party/StatueStones.h"

#include <algorithm>
#include <array>
#include <map>
#include <tuple>

#include "engine/base/RandomSource.h"

namespace game {

namespace {

constexpr float thickness = 0.06f;  // metres from the model's surface to the outside of the crust
constexpr float coarseness = 0.4f;  // greatest length of a triangle's edge, in metres

struct Corner {
    Vector3 place, normal;
};
struct Face {
    std::array<Corner, 3> corners;
    Vector3 Middle() const { return (corners[0].place + corners[1].place + corners[2].place) / 3; }
};

using Key = std::tuple<int, int, int>;
Key KeyOf(Vector3 place) {
    const auto round = [](float value) { return int(std::lround(value * 2000)); };
    return {round(place.x), round(place.y), round(place.z)};
}

// Halves the longest edge until all edges are short. Neighbours halve a common edge in the same way, so no gap opens.
void Refine(const Face& face, std::vector<Face>& fine) {
    int longest = 0;
    float length = 0;
    for (int i = 0; i < 3; ++i) {
        const float each = Vector3::Distance(face.corners[i].place, face.corners[(i + 1) % 3].place);
        if (each > length) length = each, longest = i;
    }
    if (length <= coarseness) {
        fine.push_back(face);
        return;
    }
    const Corner &a = face.corners[longest], &b = face.corners[(longest + 1) % 3], &c = face.corners[(longest + 2) % 3];
    const Corner middle{(a.place + b.place) / 2, (a.normal + b.normal).Normalized()};
    Refine({{a, middle, c}}, fine);
    Refine({{middle, b, c}}, fine);
}

// At sharp edges the mesh has a normal for each side. The crust uses their average, otherwise it would have gaps there.
void AddSolid(const Mesh& solid, std::vector<Face>& faces) {
    std::map<Key, Vector3> normals;
    for (size_t i = 0; i < solid.vertices.size(); ++i) normals[KeyOf(solid.vertices[i])] += solid.normals[i];
    const auto corner = [&](uint32_t index) {
        return Corner{solid.vertices[index], normals[KeyOf(solid.vertices[index])].Normalized()};
    };
    for (size_t i = 0; i + 2 < solid.triangles.size(); i += 3)
        Refine({{corner(solid.triangles[i]), corner(solid.triangles[i + 1]), corner(solid.triangles[i + 2])}}, faces);
}

std::vector<Face> FacesOf(const Model& model, float scale) {
    std::vector<Face> faces;
    std::vector<Pose> places;
    for (const Model::Part& part : model.parts) {
        const Pose above = part.parent < 0 ? Pose{} : places[part.parent];
        places.push_back({above.position + above.rotation * part.place.position, above.rotation * part.place.rotation});
        for (const Model::Solid& solid : part.solids) {
            Mesh mesh;
            mesh.Append(solid.MakeMesh(), {places.back().position * scale, places.back().rotation},
                        Vector3::One * scale);
            AddSolid(mesh, faces);
        }
    }
    return faces;
}

// Assigns each face to a piece. The middle of each new piece is the face that is farthest from all earlier middles.
std::vector<size_t> PieceOfEach(const std::vector<Face>& faces, int count) {
    std::vector<size_t> pieces(faces.size(), 0);
    std::vector<float> distances(faces.size(), INFINITY);
    size_t next = 0;
    for (int piece = 0; piece < count; ++piece) {
        const Vector3 middle = faces[next].Middle();
        for (size_t i = 0; i < faces.size(); ++i) {
            const float distance = Vector3::Distance(faces[i].Middle(), middle);
            if (distance < distances[i]) distances[i] = distance, pieces[i] = size_t(piece);
        }
        next = size_t(std::ranges::max_element(distances) - distances.begin());
    }
    return pieces;
}

void AddTriangle(Mesh& mesh, std::array<Vector3, 3> places, std::array<Vector3, 3> normals, Color color) {
    for (int i = 0; i < 3; ++i) {
        mesh.triangles.push_back(uint32_t(mesh.vertices.size()));
        mesh.vertices.push_back(places[i]);
        mesh.normals.push_back(normals[i]);
        mesh.colors.push_back(color);
    }
}

StatueStone MakeStone(const std::vector<const Face*>& faces, Color color) {
    StatueStone stone{{}, std::make_shared<Mesh>()};
    Bounds bounds(faces.front()->Middle(), {});
    std::map<std::pair<Key, Key>, int> edges;
    for (const Face* face : faces)
        for (int i = 0; i < 3; ++i) {
            bounds.Encapsulate(face->corners[i].place);
            ++edges[{KeyOf(face->corners[i].place), KeyOf(face->corners[(i + 1) % 3].place)}];
        }
    stone.place = bounds.center;
    const auto outside = [&](const Corner& c) { return c.place + c.normal * thickness - stone.place; };
    const auto inside = [&](const Corner& c) { return c.place + c.normal * 0.008f - stone.place; };
    const Color broken = Color::Lerp(color, Color::Black, 0.28f);
    for (const Face* face : faces) {
        const auto& [a, b, c] = face->corners;
        AddTriangle(*stone.mesh, {outside(a), outside(b), outside(c)}, {a.normal, b.normal, c.normal}, color);
        AddTriangle(*stone.mesh, {inside(a), inside(c), inside(b)}, {-a.normal, -c.normal, -b.normal}, broken);
        for (int i = 0; i < 3; ++i) {
            const Corner &from = face->corners[i], &to = face->corners[(i + 1) % 3];
            // An edge to a neighbouring face of the same piece needs no side.
            if (edges.contains({KeyOf(to.place), KeyOf(from.place)})) continue;
            const Vector3 side = Vector3::Cross(to.place - from.place, from.normal).Normalized();
            AddTriangle(*stone.mesh, {outside(from), inside(from), outside(to)}, {side, side, side}, broken);
            AddTriangle(*stone.mesh, {outside(to), inside(from), inside(to)}, {side, side, side}, broken);
        }
    }
    return stone;
}

}  // namespace

std::vector<StatueStone> BreakStatue(const Model& model, float scale, int count) {
    const std::vector<Face> faces = FacesOf(model, scale);
    const std::vector<size_t> pieces = PieceOfEach(faces, count);
    std::vector<std::vector<const Face*>> stones(static_cast<size_t>(count));
    for (size_t i = 0; i < faces.size(); ++i) stones[pieces[i]].push_back(&faces[i]);
    RandomSource random(7);
    std::vector<StatueStone> made;
    for (const auto& stone : stones) {
        const float shade = random.Range(0.66f, 0.82f);
        if (!stone.empty()) made.push_back(MakeStone(stone, {shade, shade * 1.01f, shade * 0.98f}));
    }
    return made;
}

}  // namespace game
