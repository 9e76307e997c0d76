#include "core/Hit.h"

#include "engine/base/Component.h"

namespace game {

Hittable* Hittable::Above(const Component& struck, Kind kind) {
    for (Transform* place = &struck.transform; place; place = place->Parent())
        for (Hittable* part : place->gameObject.GetComponents<Hittable>())
            if (part->HitKind() == kind) return part;
    return nullptr;
}

}  // namespace game
