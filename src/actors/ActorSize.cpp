#include "actors/ActorSize.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/BonesAdjustmentSet.h"
#include "content/CharacterEditor.h"
#include "core/RecordFile.h"
#include "engine/base/World.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Renderer.h"

namespace game {

// How far the looks reach from the actor's place along one of the world's axes.
static float Extent(const std::vector<Ref<Renderer>>& renderers, const Transform& transform, int axis) {
    float farthest = -INFINITY;
    for (const auto& renderer : renderers) farthest = std::max(farthest, renderer->GetBounds().Max()[axis]);
    return renderers.empty() ? 0 : farthest - transform.Position()[axis];
}

void ActorSize::Measure() {
    _actor.currentSize = _actor._customSize != 0 ? _actor._customSize : CalculateSize();
    if (_actor.currentHeight == 0) _actor.currentHeight = CalculateHeightDistance();
    if (!_actor.interactableGravyObject) return;
    _actor.interactableGravyObject->height = _actor.currentHeight;
    _actor.interactableGravyObject->size = _actor.currentSize;
}

float ActorSize::CalculateSize() {
    if (_actor.typeOfActor == TypeOfActor::Vorlims) return 0.1f;
    _actor.looks.FindRenderers();
    return Extent(_actor.looks.renderers, _actor.transform, 2);
}

float ActorSize::CalculateHeightDistance() {
    _actor.looks.FindRenderers();
    return Extent(_actor.looks.renderers, _actor.transform, 1);
}

void ActorSize::UpdateCurrentHeight() {
    _actor.currentHeight = CalculateHeightDistance();
    if (_actor.interactableGravyObject) _actor.interactableGravyObject->height = _actor.currentHeight;
}

void ActorSize::ChangeScale(bool increase) {
    const Vector3 now = _actor.transform.LocalScale();
    if (increase ? now.x >= 3 : now.x <= 0.5f) return;
    _actor.transform.SetLocalScale(now * (increase ? 1.1f : 0.9f));
    UpdateCurrentHeight();
    if (increase && _actor.interactableGravyObject) _actor.interactableGravyObject->CalmDawnRagdoll();
}

Routine ActorSize::TryToReadAdjustmentFile(std::string fileName) {
    while (_actor.gameObjectType == GameObjectType::None) co_await NextFrame();
    const Files::Path path = CharacterEditor::SavePath() / Files::Path(fileName).filename();
    const auto set = Files::Exists(path) ? RecordFile::Load<BonesAdjustmentSet>(path) : std::nullopt;
    if (!set) co_return;
    Vector3 longest = Vector3::One;
    for (const BoneAdjustment& bone : set->Bones) {
        if (!bone.Scale.IsFinite()) continue;
        if (bone.Scale.Length() > longest.Length()) longest = bone.Scale;
        if (Transform* found = _actor.transform.FindChildByName(bone.Name)) found->SetLocalScale(bone.Scale);
    }
    // Thick limbs are felt from farther away.
    const QelRagdoll* ragdoll = _actor.Ragdoll();
    if (!ragdoll || !ragdoll->root) co_return;
    const float wider = longest.Length();
    for (BoxCollider* zone : ragdoll->root->GetComponents<BoxCollider>())
        if (zone->IsTrigger()) zone->SetSize(Vector3::Scale(zone->Size(), {wider, 1, wider}));
}

}  // namespace game
