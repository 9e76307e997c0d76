#include "world/MergedModels.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <tuple>
#include <unordered_map>

#include "engine/base/Static.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/JoinedCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/DrawList.h"
#include "engine/render/Graphics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Simplify.h"

namespace game {

namespace {

// Draws another mesh, or none, if the camera is far away.
class DetailedRenderer : public MeshRenderer {
public:
    float within = 50;  // metres from the camera
    MeshRef far;

    void Collect(DrawList& list) override {
        const Vector3 viewer = list.viewer.position;
        if (Vector3::Distance(GetBounds().ClosestPoint(viewer), viewer) < within)
            MeshRenderer::Collect(list);
        else if (far)
            list.Add(far, transform.LocalToWorld(), materials);
    }
};

// Returns the mesh without its narrow parts, such as the bars of windows.
MeshRef WithoutDetails(const Mesh& mesh) {
    constexpr float narrow = 0.15f;  // metres
    auto coarse = std::make_shared<Mesh>();
    size_t part = 0;
    for (size_t from = 0; from < mesh.triangles.size();) {
        for (; part < mesh.partStarts.size() && mesh.partStarts[part] <= from; ++part)
            coarse->partStarts.push_back(uint32_t(coarse->triangles.size()));
        // The triangles of a piece lie together, and so do its vertices.
        const size_t end = part < mesh.partStarts.size() ? mesh.partStarts[part] : mesh.triangles.size();
        uint32_t last = 0;
        Bounds bounds{mesh.vertices[mesh.triangles[from]], {}};
        size_t to = from;
        for (; to < end; to += 3) {
            const uint32_t* t = &mesh.triangles[to];
            if (to > from && std::min({t[0], t[1], t[2]}) > last) break;
            last = std::max({last, t[0], t[1], t[2]});
            for (int k = 0; k < 3; ++k) bounds.Encapsulate(mesh.vertices[t[k]]);
        }
        float sides[] = {bounds.extents.x * 2, bounds.extents.y * 2, bounds.extents.z * 2};
        std::ranges::sort(sides);
        if (sides[1] > narrow)
            coarse->triangles.insert(coarse->triangles.end(), mesh.triangles.begin() + from,
                                     mesh.triangles.begin() + to);
        from = to;
    }
    coarse->partStarts.resize(mesh.partStarts.size(), uint32_t(coarse->triangles.size()));
    TakeUsed(*coarse, mesh);
    return coarse;
}

// Returns a mesh that is the same as this one if there is one: houses that differ only in their paint share their
// rooms. Meshes that were handed to the graphics have no lists any more, so they are compared by a checksum of all
// their data.
MeshRef OnlyOnce(MeshRef mesh) {
    static Static<std::unordered_map<uint64_t, std::weak_ptr<Mesh>>> known;
    uint64_t sum = mesh->triangles.size();
    const auto mix = [&](const auto& list) {
        const auto* words = reinterpret_cast<const uint32_t*>(list.data());
        for (size_t i = 0, count = list.size() * sizeof list[0] / 4; i < count; ++i)
            sum = std::rotl((sum ^ words[i]) * 0x9E3779B97F4A7C15u, 29);
    };
    mix(mesh->vertices);
    mix(mesh->colors);
    mix(mesh->uv);
    mix(mesh->triangles);
    mix(mesh->partStarts);
    std::weak_ptr<Mesh>& entry = (*known)[sum];
    if (MeshRef other = entry.lock()) return other;
    entry = mesh;
    Graphics().TakeOver(mesh);
    return mesh;
}

bool IsAlongAxes(Quaternion rotation) {
    const Vector3 right = rotation * Vector3::Right, up = rotation * Vector3::Up;
    auto along = [](Vector3 v) { return std::max({std::abs(v.x), std::abs(v.y), std::abs(v.z)}) > 0.99999f; };
    return along(right) && along(up);
}

}  // namespace

void MergedModels::Add(const GameObject& piece, const Pose& place, const Panes& panes) {
    for (const auto* renderer : piece.GetComponents<MeshRenderer>()) {
        const Mesh& mesh = *renderer->mesh;
        for (size_t i = 0; i < renderer->materials.size(); ++i) {
            const size_t from = i == 0 ? 0 : mesh.partStarts[i - 1];
            const size_t to = i < mesh.partStarts.size() ? mesh.partStarts[i] : mesh.triangles.size();
            if (from == to) continue;
            const bool isPane = panes.material && renderer->materials[i]->transparent;
            const MaterialRef& material = isPane ? panes.material : renderer->materials[i];
            auto part = std::ranges::find(parts, material, &Part::material);
            if (part == parts.end()) part = parts.insert(part, {material, {}});
            // The vertices of a patch lie together, as do its triangles.
            const std::span triangles(mesh.triangles.begin() + from, to - from);
            const auto [low, high] = std::ranges::minmax(triangles);
            part->patches.push_back({renderer->mesh, place, triangles, low, high - low + 1,
                                     isPane ? std::optional(panes.place) : std::nullopt});
        }
    }
    for (const auto* collider : piece.GetComponents<Collider>()) AddCollider(*collider, place);
}

void MergedModels::AddCollider(const Collider& collider, const Pose& place) {
    if (auto* box = dynamic_cast<const BoxCollider*>(&collider); box && IsAlongAxes(place.rotation)) {
        const Vector3 size = place.rotation * box->Size();
        boxes.push_back({place.position + place.rotation * box->Center(),
                         Vector3(std::abs(size.x), std::abs(size.y), std::abs(size.z)) / 2});
        return;
    }
    auto solid = std::make_shared<Mesh>();
    collider.AppendTriangles(solid->vertices, solid->triangles);
    for (Vector3& vertex : solid->vertices) vertex = place.position + place.rotation * vertex;
    auto* mesh = dynamic_cast<const MeshCollider*>(&collider);
    (!mesh || mesh->IsConvex() ? hulls : surfaces).push_back(std::move(solid));
}

// Joins boxes in a row, such as the pieces of a wall, into one, so that nothing catches on the joints.
void MergedModels::JoinBoxes() {
    auto rounded = [](float value) { return std::lround(value * 500); };
    for (int axis : {0, 2, 1}) {
        const int b = (axis + 1) % 3, c = (axis + 2) % 3;
        auto row = [&](const Bounds& box) {
            return std::tuple(rounded(box.center[b]), rounded(box.center[c]), rounded(box.extents[b]),
                              rounded(box.extents[c]));
        };
        std::ranges::sort(boxes, {}, [&](const Bounds& box) {
            return std::tuple_cat(row(box), std::tuple(box.center[axis] - box.extents[axis]));
        });
        std::vector<Bounds> joined;
        for (const Bounds& box : boxes) {
            if (!joined.empty() && row(joined.back()) == row(box) &&
                joined.back().Max()[axis] > box.Min()[axis] - 0.01f)
                joined.back().Encapsulate(box);
            else
                joined.push_back(box);
        }
        boxes = std::move(joined);
    }
}

MeshRef MergedModels::JoinParts() const {
    auto joined = std::make_shared<Mesh>();
    size_t vertices = 0, corners = 0;
    for (const Part& part : parts)
        for (const Patch& patch : part.patches) {
            vertices += patch.vertexCount;
            corners += patch.triangles.size();
        }
    joined->vertices.reserve(vertices);
    joined->normals.reserve(vertices);
    joined->uv.reserve(vertices);
    joined->colors.reserve(vertices);
    joined->triangles.reserve(corners);
    for (const Part& part : parts) {
        if (&part != &parts.front()) joined->partStarts.push_back(uint32_t(joined->triangles.size()));
        for (const auto& [mesh, place, triangles, first, count, pane] : part.patches) {
            const uint32_t shift = uint32_t(joined->vertices.size()) - first;
            for (uint32_t v = first; v < first + count; ++v) {
                joined->vertices.push_back(place.position + place.rotation * mesh->vertices[v]);
                joined->normals.push_back(place.rotation * mesh->normals[v]);
                joined->uv.push_back(pane ? *pane : v < mesh->uv.size() ? mesh->uv[v] : Vector2());
                joined->colors.push_back(mesh->colors[v]);
            }
            for (uint32_t corner : triangles) joined->triangles.push_back(corner + shift);
        }
    }
    return joined;
}

void MergedModels::Finish(GameObject& object, float within, bool seenFromFar) {
    if (!parts.empty()) {
        const MeshRef mesh = JoinParts();
        std::vector<MaterialRef> materials;
        for (const Part& part : parts) materials.push_back(part.material);
        parts.clear();
        object.AddComponent<DetailedRenderer>([&](DetailedRenderer& renderer) {
            if (seenFromFar) renderer.far = OnlyOnce(WithoutDetails(*mesh));
            renderer.mesh = OnlyOnce(mesh);
            renderer.materials = materials;
            renderer.within = within;
        });
    }
    JoinBoxes();
    if (!boxes.empty() || !hulls.empty())
        object.AddComponent<JoinedCollider>([&](JoinedCollider& collider) { collider.SetParts(boxes, hulls); });
    for (const MeshRef& surface : surfaces)
        object.AddComponent<MeshCollider>([&](MeshCollider& collider) { collider.SetMesh(surface); });
}

}  // namespace game
