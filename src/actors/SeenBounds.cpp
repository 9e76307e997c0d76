#include "actors/SeenBounds.h"

#include "engine/base/GameObject.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace game {

// Whether the part is visible once `looks` is active. Works for templates, which are never active.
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
    for (const auto* skin : looks.GetComponentsInChildren<SkinnedMeshRenderer>(true))
        for (const Ref<Transform>& bone : skin->bones) {
            if (!bone) continue;
            const Vector3 flesh = Vector3::One * 0.15f, place = frame.InverseTransformPoint(bone->Position());
            least = Vector3::Min(least, place - flesh);
            most = Vector3::Max(most, place + flesh);
        }
    return least.x > most.x ? Bounds{} : Bounds::FromMinMax(least, most);
}

}  // namespace game
