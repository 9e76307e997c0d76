#include "engine/nav/NavAgent.h"
#include "engine/nav/NavArea.h"
#include "engine/nav/NavLimits.h"
#include "engine/nav/NavObstacle.h"
#include "engine/nav/NavTiles.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/JoinedCollider.h"

namespace engine {

Task<> NavMesh::Build(Vector3 from) { return BuildFromHere(ReadGround(), from); }
void NavMesh::BuildNow() { BuildAtOnce(ReadGround()); }

// Collects the scenery: the colliders that no body moves, and that don't belong to an agent, an obstacle or a
// character.
std::shared_ptr<detail::NavGround> NavMesh::ReadGround() const {
    auto ground = std::make_shared<detail::NavGround>();
    ground->isFirst = !IsBegun();
    std::vector<uint32_t> triangles;
    for (Collider* collider : FindComponents<Collider>()) {
        if (!collider->Enabled() || collider->IsTrigger() || collider->GetBody() ||
            collider->GetComponentInParent<NavAgent>() || collider->GetComponentInParent<NavObstacle>() ||
            collider->GetComponentInParent<CharacterController>())
            continue;
        if (const auto* joined = collider->Type().Cast<JoinedCollider>(*collider))
            ground->solids.push_back(joined->WorldSolid());
        else
            collider->AppendTriangles(ground->vertices, triangles);
    }
    if (const NavLimits* limits = FindComponent<NavLimits>()) {
        const Vector3 center = limits->transform.Position() + limits->center, half = limits->size / 2;
        const Bounds within{center, half};
        std::vector<uint32_t> kept;
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
            Bounds triangle{ground->vertices[triangles[i]], {}};
            triangle.Encapsulate(ground->vertices[triangles[i + 1]]);
            triangle.Encapsulate(ground->vertices[triangles[i + 2]]);
            if (within.Intersects(triangle)) kept.insert(kept.end(), &triangles[i], &triangles[i] + 3);
        }
        triangles = std::move(kept);
        std::erase_if(ground->solids, [&](auto& solid) { return !within.Intersects(solid.RoughBounds({})); });
        // Closes the ground of triangles and houses that stick out of the limits.
        constexpr float strip = 50;  // metres, more than any triangle sticks out
        for (const float side : {-1.0f, 1.0f}) {
            const auto close = [&](Vector3 beside, Vector3 size) {
                ground->areas.emplace_back(Matrix4(), center + beside * side, size, detail::NavRegion::Closed);
            };
            const Vector3 all = limits->size + Vector3::One * (2 * strip);
            close({half.x + strip / 2, 0, 0}, {strip, all.y, all.z});
            close({0, 0, half.z + strip / 2}, {all.x, all.y, strip});
        }
    }
    ground->triangles.assign(triangles.begin(), triangles.end());
    ground->vertices.shrink_to_fit();
    ground->solids.shrink_to_fit();
    for (NavArea* area : FindComponents<NavArea>())
        if (area->Enabled())
            ground->areas.emplace_back(area->transform.LocalToWorld(), area->center, area->size,
                                       area->closed ? detail::NavRegion::Closed : area->area);
    ground->walker = walker;
    ground->SortIntoTiles();
    return ground;
}

}  // namespace engine
