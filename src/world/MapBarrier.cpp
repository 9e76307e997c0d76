#include "world/MapBarrier.h"

#include "core/Layers.h"
#include "engine/physics/Collider.h"

namespace game {

bool BarsWay(const Collider& thing) {
    return thing.Layer() == Layer::GravyGunObject &&
           (thing.Tag() == "Buildings" || thing.GetComponentInParent<MapBarrier>());
}

}  // namespace game
