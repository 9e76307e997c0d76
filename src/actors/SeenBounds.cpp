#include "actors/SeenBounds.h"

#include "engine/base/GameObject.h"
#include "engine/render/MeshRenderer.h"

namespace game {

// Also in a template, which is never active as a whole.
static bool IsShownIn(const GameObject& looks, const Component& part) {
    for (const Transform* place = &part.transform; place; place = place->Parent()) {
        if (!place->gameObject.ActiveSelf()) return false;
        if (&place->gameObject == &looks) break;
    }
    return true;
}

Bounds SeenBounds(const GameObject& looks, const Transform& frame) {
    Vector3 least = Vector3::One * INFINITY, most = Vector3::One * -INFINITY;
    for (const MeshRenderer* part : looks.GetComponentsInChildren<MeshRenderer>(true)) {
        if (!part->mesh || !part->Enabled() || !IsShownIn(looks, *part)) continue;
        for (const Vector3 corner : part->mesh->vertices) {
            const Vector3 place = frame.InverseTransformPoint(part->transform.TransformPoint(corner));
            least = Vector3::Min(least, place);
            most = Vector3::Max(most, place);
        }
    }
    return least.x > most.x ? Bounds{} : Bounds::FromMinMax(least, most);
}

}  // namespace game
