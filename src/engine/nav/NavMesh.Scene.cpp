#include "engine/nav/NavAgent.h"
#include "engine/nav/NavArea.h"
#include "engine/nav/NavObstacle.h"
#include "engine/nav/NavTiles.h"
#include "engine/physics/CharacterController.h"

namespace engine {

Task<> NavMesh::Build() { return BuildLater(ReadGround()); }
void NavMesh::BuildNow() { BuildAtOnce(ReadGround()); }

// The scenery: colliders that no body moves, and that belong to nobody who walks or stands in the way.
std::shared_ptr<detail::NavGround> NavMesh::ReadGround() const {
    auto ground = std::make_shared<detail::NavGround>();
    std::vector<uint32_t> triangles;
    for (Collider* collider : FindComponents<Collider>()) {
        if (!collider->Enabled() || collider->IsTrigger() || collider->GetBody() ||
            collider->GetComponentInParent<NavAgent>() || collider->GetComponentInParent<NavObstacle>() ||
            collider->GetComponentInParent<CharacterController>())
            continue;
        collider->AppendTriangles(ground->vertices, triangles);
    }
    ground->triangles.assign(triangles.begin(), triangles.end());
    for (NavArea* area : FindComponents<NavArea>())
        if (area->Enabled())
            ground->areas.emplace_back(area->transform.LocalToWorld(), area->center, area->size,
                                       area->closed ? detail::NavRegion::Closed : area->area);
    ground->walker = walker;
    ground->SortIntoTiles();
    return ground;
}

}  // namespace engine
