#pragma once

#include <vector>

#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"

namespace engine {

namespace detail {
struct Joined;
}

// Many boxes and convex hulls as one collider: the walls of a house. Copies share them. Whatever finds each part of a
// surface (RaycastAll) finds each of these.
class JoinedCollider : public Collider {
public:
    // In the object's own coordinates.
    void SetParts(const std::vector<Bounds>& boxes, const std::vector<MeshRef>& hulls);
    // As they stand in the world.
    detail::Solid WorldSolid() const;

protected:
    detail::Solid MakeSolid(const Place& place, bool hull) const override;

private:
    std::shared_ptr<const detail::Joined> parts;
};

}  // namespace engine
