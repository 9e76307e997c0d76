#include "world/MapBarrier.h"

#include "core/Layers.h"
#include "engine/physics/Collider.h"

namespace game {

bool IsProp(const GameObject& object) { return object.Tag() == "Buildings" || object.GetComponent<MapBarrier>(); }

static bool IsWall(const Collider& thing) {
    if (thing.Layer() != Layer::GravyGunObject) return true;
    for (const Transform* part = &thing.transform; part; part = part->Parent())  // leaves of doors have no tag
        if (IsProp(part->gameObject)) return true;
    return false;
}

RaycastHit FindWall(Vector3 start, Vector3 end) {
    constexpr uint32_t layers = Layer::Mask(Layer::Default, Layer::Obstacle, Layer::Wall, Layer::GravyGunObject);
    for (const RaycastHit& hit :
         Physics().RaycastAll({start, end - start}, Vector3::Distance(start, end), layers, Triggers::Ignore))
        if (IsWall(*hit.collider)) return hit;
    return {};
}

}  // namespace game
