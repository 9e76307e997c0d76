// The measures of an actor, and the size that tools give it.

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/render/Renderer.h"

namespace game {

// How far the looks reach from the actor's place along one of the world's axes.
static float Extent(const std::vector<Ref<Renderer>>& renderers, const Transform& transform, int axis) {
    float farthest = -INFINITY;
    for (const auto& renderer : renderers) farthest = std::max(farthest, renderer->GetBounds().Max()[axis]);
    return renderers.empty() ? 0 : farthest - transform.Position()[axis];
}

float CombatActorBase::CalculateSize() {
    if (typeOfActor == TypeOfActor::Vorlims) return 0.1f;
    FindRenderers();
    return Extent(renderers, transform, 2);
}

float CombatActorBase::CalculateHeightDistance() {
    FindRenderers();
    return Extent(renderers, transform, 1);
}

void CombatActorBase::UpdateCurrentHeight() {
    currentHeight = CalculateHeightDistance();
    if (interactableGravyObject) interactableGravyObject->height = currentHeight;
}

void CombatActorBase::ChangeScale(bool increase) {
    const float now = transform.LocalScale().x;
    if (increase ? now >= 3 : now <= 0.5f) return;
    transform.SetLocalScale(transform.LocalScale() * (increase ? 1.1f : 0.9f));
    UpdateCurrentHeight();
    if (increase && interactableGravyObject) interactableGravyObject->CalmDawnRagdoll();
}

Transform* CombatActorBase::FindBoneByName(Transform& parent, std::string_view boneName) {
    if (parent.Name() == boneName) return &parent;
    for (Transform* child : parent.Children())
        if (Transform* found = FindBoneByName(*child, boneName)) return found;
    return nullptr;
}

}  // namespace game
