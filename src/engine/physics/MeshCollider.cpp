#include "engine/physics/MeshCollider.h"

#include <cmath>
#include <unordered_map>

#include "engine/base/Static.h"
#include "engine/physics/Solid.h"

namespace engine {

namespace {

// What was worked out for a mesh. Copies of an object share its mesh, and so these.
struct MeshShapes {
    std::weak_ptr<Mesh> mesh;
    uint32_t version = 0;
    std::shared_ptr<const detail::Hull> hull;
    std::shared_ptr<const detail::Surface> surface;
};

Static<std::unordered_map<const Mesh*, MeshShapes>> shapesOf;

MeshShapes& ShapesOf(const MeshRef& mesh) {
    MeshShapes& shapes = shapesOf.Get()[mesh.get()];
    if (shapes.mesh.lock() != mesh || shapes.version != mesh->Version()) {
        shapes = {mesh, mesh->Version(), nullptr, nullptr};
        std::erase_if(shapesOf.Get(), [](auto& entry) { return entry.second.mesh.expired(); });
    }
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
