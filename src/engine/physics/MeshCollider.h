#pragma once

#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"

namespace engine {

// The surface of a mesh, or with `convex` the tight hull around it. A mesh that reports a change (Mesh::Changed) gets a
// new shape before the next physics step. Triggers, and bodies that are not kinematic, always use the hull.
class MeshCollider : public Collider {
public:
    const MeshRef& GetMesh() const { return mesh; }
    void SetMesh(MeshRef newMesh);
    bool IsConvex() const { return convex; }
    void SetConvex(bool on);

protected:
    detail::Solid MakeSolid(const Place& place, bool hull) const override;

private:
    friend class PhysicsWorld;

    MeshRef mesh;
    bool convex = false;
};

}  // namespace engine
