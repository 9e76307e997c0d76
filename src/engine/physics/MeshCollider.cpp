#include "engine/physics/MeshCollider.h"

#include <cmath>
#include <unordered_map>

#include "engine/physics/Solid.h"

namespace engine {

namespace {

// Shapes that were made for a mesh. All objects with this mesh, in all worlds, share them.
struct MeshShapes {
    std::weak_ptr<Mesh> mesh;
    uint32_t version = 0;
    std::shared_ptr<const detail::Hull> hull;
    std::shared_ptr<const detail::Surface> surface;
};

MeshShapes& ShapesOf(const MeshRef& mesh) {
    static std::unordered_map<const Mesh*, MeshShapes> all;
    static size_t most = 100;  // number of entries above which those of deleted meshes are removed
    if (all.size() > most) {
        std::erase_if(all, [](auto& entry) { return entry.second.mesh.expired(); });
        most = all.size() * 5 / 4 + 100;
    }
    MeshShapes& shapes = all[mesh.get()];
    if (shapes.mesh.lock() != mesh || shapes.version != mesh->Version())
        shapes = {mesh, mesh->Version(), nullptr, nullptr};
    return shapes;
}

float NotFlat(float scale) { return std::abs(scale) < 1e-4f ? std::copysign(1e-4f, scale) : scale; }

}  // namespace

void MeshCollider::SetMesh(MeshRef newMesh) {
    mesh = std::move(newMesh);
    ShapeChanged();
}

void MeshCollider::SetConvex(bool on) {
    convex = on;
    ShapeChanged();
}

detail::Solid MeshCollider::MakeSolid(const Place& place, bool hull) const {
    detail::Solid solid;
    solid.pose = place.pose;
    solid.size = {NotFlat(place.scale.x), NotFlat(place.scale.y), NotFlat(place.scale.z)};
    if (!mesh) return solid;
    MeshShapes& shapes = ShapesOf(mesh);
    if (convex || hull) {
        if (!shapes.hull) shapes.hull = detail::Hull::Around(*mesh);
        solid.hull = shapes.hull;
        if (solid.hull) solid.kind = detail::Solid::Kind::Hull;
    } else {
        if (!shapes.surface) shapes.surface = detail::Surface::Of(*mesh);
        solid.surface = shapes.surface;
        if (solid.surface) solid.kind = detail::Solid::Kind::Surface;
    }
    return solid;
}

}  // namespace engine
