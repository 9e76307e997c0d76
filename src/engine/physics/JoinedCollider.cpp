#include "engine/physics/JoinedCollider.h"

#include "engine/physics/Solid.h"

namespace engine {

using detail::Hull;
using detail::Joined;
using detail::Solid;

void JoinedCollider::SetParts(const std::vector<Bounds>& boxes, const std::vector<MeshRef>& hulls) {
    std::vector<Solid> solids;
    for (const Bounds& box : boxes) {
        Solid& solid = solids.emplace_back();
        solid.kind = Solid::Kind::Box;
        solid.pose.position = box.center;
        solid.size = box.extents;
    }
    for (const MeshRef& mesh : hulls) {
        Solid solid;
        solid.kind = Solid::Kind::Hull;
        solid.size = Vector3::One;
        solid.hull = Hull::Around(*mesh);
        if (solid.hull) solids.push_back(std::move(solid));
    }
    parts = solids.empty() ? nullptr : std::make_shared<Joined>(std::move(solids));
    ShapeChanged();
}

Solid JoinedCollider::WorldSolid() const { return MakeSolid({transform.GetPose(), transform.LossyScale()}, false); }

Solid JoinedCollider::MakeSolid(const Place& place, bool) const {
    Solid solid;
    solid.pose = place.pose;
    if (!parts) return solid;
    solid.kind = Solid::Kind::Joined;
    solid.joined = parts;
    if (place.scale == Vector3::One) return solid;
    std::vector<Solid> scaled;
    for (const auto& part : parts->parts) {
        Solid& own = scaled.emplace_back(part.solid);
        own.pose.position = Vector3::Scale(own.pose.position, place.scale);
        own.size = Vector3::Scale(own.size, place.scale);
        if (own.kind == Solid::Kind::Box) own.size = {std::abs(own.size.x), std::abs(own.size.y), std::abs(own.size.z)};
    }
    solid.joined = std::make_shared<Joined>(std::move(scaled));
    return solid;
}

}  // namespace engine
