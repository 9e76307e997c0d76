#include "core/Ground.h"

#include <algorithm>

#include "engine/nav/NavMesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/building/BuildingPart.h"

namespace game {

RaycastHit FindGround(const Ray& ray, float reach, const Transform* own) {
    for (const RaycastHit& hit : Physics().RaycastAll(ray, reach, GroundLayers, Triggers::Ignore))
        if (!own || !hit.collider->transform.IsChildOf(*own)) return hit;
    return {};
}

std::optional<Vector3> FindFooting(Vector3 place, float reach, const Transform* own) {
    constexpr float step = 0.5f;  // metres
    // The doors of aircraft are so high, above all once these have lifted off, that furniture and cars below would
    // count as the floor. So the search begins just above the ground below the aircraft.
    const RaycastHit below =
        own ? FindGround({own->Position() + Vector3::Up * step, Vector3::Down}, reach, own) : RaycastHit();
    const float from = (below ? std::min(place.y, below.point.y) : place.y) + step;
    const RaycastHit floor = FindGround({place.WithY(from), Vector3::Down}, from - place.y + reach, own);
    const auto ground = Navigation().Nearest(place, reach);
    const bool isOffMesh = floor && (floor.collider->Layer() == Layer::GravyGunObject ||
                                     floor.collider->GetComponentInParent<BrevaltCOnline::BuildingPart>() ||
                                     floor.collider->GetComponentInParent<MovingFloor>());
    if (isOffMesh && (!ground || floor.point.y > ground->y + step)) return floor.point;
    if (!ground) return {};
    const RaycastHit low = FindGround({*ground + Vector3::Up * step, Vector3::Down}, 2 * step, own);
    return low ? low.point : *ground;
}

}  // namespace game
