#include "world/MapBarrier.h"

#include "core/Layers.h"
#include "engine/physics/Collider.h"

namespace game {

bool BarsWay(const Collider& thing) {
    return thing.Layer() == Layer::GravyGunObject &&
           (thing.Tag() == "Buildings" || thing.GetComponentInParent<MapBarrier>());
}

RaycastHit FindWall(Vector3 start, Vector3 end, uint32_t layers, Triggers triggers) {
    for (const RaycastHit& hit :
         Physics().RaycastAll({start, end - start}, Vector3::Distance(start, end), layers, triggers))
        if (hit.collider->Layer() != Layer::GravyGunObject || BarsWay(*hit.collider)) return hit;
    return {};
}

}  // namespace game
