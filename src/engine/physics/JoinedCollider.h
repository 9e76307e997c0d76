#pragma once

#include <vector>

#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"

namespace engine {

namespace detail {
struct Joined;
}

// Many boxes and convex hulls as one collider, such as the walls of a house. Copies share the parts. RaycastAll and
// SphereCastAll report each part that they hit.
class JoinedCollider : public Collider {
public:
    // In the object's own coordinates.
    void SetParts(const std::vector<Bounds>& boxes, const std::vector<MeshRef>& hulls);
    // The shape as it stands in the world.
    detail::Solid WorldSolid() const;

protected:
    detail::Solid MakeSolid(const Place& place, bool hull) const override;

private:
    std::shared_ptr<const detail::Joined> parts;
};

}  // namespace engine
