#include "actors/ActorSize.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/RootBoneRagdoll.h"
#include "actors/SeenBounds.h"
#include "catalogue/BonesAdjustmentSet.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/CharacterEditor.h"
#include "core/RecordFile.h"
#include "engine/anim/Animator.h"
#include "engine/anim/HumanBones.h"
#include "engine/base/World.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Renderer.h"

namespace game {

// Returns how far the visible parts reach from the actor's position along one of the world's axes.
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
    // The front lies along the z axis only while the actor faces that way.
    const Quaternion facing = _actor.transform.LocalRotation();
    _actor.transform.SetRotation(Quaternion::Identity);
    const float size = Extent(_actor.looks.renderers, _actor.transform, 2);
    _actor.transform.SetLocalRotation(facing);
    return size;
}

float ActorSize::CalculateHeightDistance() {
    _actor.looks.FindRenderers();
    return Extent(_actor.looks.renderers, _actor.transform, 1);
}

void ActorSize::UpdateCurrentHeight() {
    _actor.currentHeight = CalculateHeightDistance();
    if (_actor.interactableGravyObject) _actor.interactableGravyObject->height = _actor.currentHeight;
}

void ActorSize::SetScale(Vector3 scale) {
    const Vector3 before = _actor.transform.LocalScale();
    const Collider* lying = _actor.dead ? _actor.deathCollider.Get() : nullptr;
    const float ground = lying ? lying->GetBounds().Min().y : 0;
    _actor.transform.SetLocalScale(scale);
    // The origin of a dead creature is in its middle, so that it would grow into the ground.
    if (lying)
        _actor.transform.SetPosition(_actor.transform.Position() + Vector3::Up * (ground - lying->GetBounds().Min().y));
    if (before.x <= 0 || before.y <= 0) return UpdateCurrentHeight();
    _actor.girth *= scale.x / before.x;          // other actors keep this distance
    _actor.currentHeight *= scale.y / before.y;  // measuring would be wrong for an actor that lies on the ground
    if (_actor.interactableGravyObject) _actor.interactableGravyObject->height = _actor.currentHeight;
}

void ActorSize::ChangeScale(bool increase) {
    const Vector3 now = _actor.transform.LocalScale();
    if (increase ? now.x >= 3 : now.x <= 0.5f) return;
    SetScale(now * (increase ? 1.1f : 0.9f));
    if (increase && _actor.interactableGravyObject) _actor.interactableGravyObject->CalmDawnRagdoll();
}

// Returns the distance from the hips to the lower sole, in the actor's own units. `ankles` tells how high the feet are
// above the soles.
static float LegLength(const Animator& animator, const float (&ankles)[2]) {
    const Transform& actor = animator.transform;
    const float hips = actor.InverseTransformPoint(animator.GetBone(HumanBone::Hips)->Position()).y;
    float longest = 0;
    for (const bool right : {false, true}) {
        const Transform* foot = animator.GetBone(right ? HumanBone::RightFoot : HumanBone::LeftFoot);
        const Vector3 sole = foot->TransformPoint(Vector3::Down * ankles[right]);
        longest = std::max(longest, hips - actor.InverseTransformPoint(sole).y);
    }
    return longest;
}

// Returns the height of a creature's lowest visible point, in the actor's own units.
static float LowestPoint(const CombatActorBase& creature) {
    return creature.visual ? SeenBounds(*creature.visual, creature.transform).Min().y : 0;
}

// Raises the visible body of a creature whose limbs have grown by `height`, and fits its collider to what is seen.
static void RaiseCreature(CombatActorBase& creature, float height) {
    Animator* animator = creature.GetComponent<Animator>();
    if (!animator || !creature.visual) return;
    animator->Raise(creature.visual->GetTransform(), height);
    if (auto* solid = dynamic_cast<BoxCollider*>(creature.interactableCollider.Get())) {
        Bounds seen = SeenBounds(*creature.visual, creature.transform);
        seen.Encapsulate(seen.center.WithY(0));  // includes the ground, so that it lands on its feet
        solid->SetCenter(seen.center);
        solid->SetSize(seen.Size());
    }
    if (auto* lying = dynamic_cast<BoxCollider*>(creature.deathCollider.Get()))
        lying->SetCenter(lying->Center() + Vector3::Up * height);
}

void ActorSize::SetProportions(const BonesAdjustmentSet& set) {
    constexpr size_t mostBones = 200;
    // Factors for a bone, a little beyond the editor's limits. Files may come from anybody.
    constexpr float smallest = 0.4f, largest = 2.5f;
    Animator* animator = _actor.GetComponent<Animator>();
    const bool person = animator && animator->GetBone(HumanBone::Hips) && animator->GetBone(HumanBone::LeftFoot) &&
                        animator->GetBone(HumanBone::RightFoot);
    float ankles[2] = {};
    if (person)
        for (const bool right : {false, true})
            ankles[right] = _actor.transform
                                .InverseTransformPoint(
                                    animator->GetBone(right ? HumanBone::RightFoot : HumanBone::LeftFoot)->Position())
                                .y;
    const float legs = person ? LegLength(*animator, ankles) : 0;
    const float sole = person ? 0 : LowestPoint(_actor);
    Vector3 longest = Vector3::One;
    auto kept = std::make_shared<BonesAdjustmentSet>();
    for (size_t i = 0; i < std::min(set.Bones.size(), mostBones); ++i) {
        const auto& [name, scale] = set.Bones[i];
        const auto [least, most] = std::minmax({scale.x, scale.y, scale.z});
        if (!scale.IsFinite() || least < smallest || most > largest) continue;
        if (scale.Length() > longest.Length()) longest = scale;
        Transform* found = _actor.transform.FindChildByName(name);
        if (!found) continue;
        found->SetLocalScale(scale);
        kept->Bones.push_back(set.Bones[i]);
    }
    proportions = std::move(kept);
    if (person)
        animator->Raise(*animator->GetBone(HumanBone::Hips), LegLength(*animator, ankles) - legs);
    else
        RaiseCreature(_actor, sole - LowestPoint(_actor));
    UpdateCurrentHeight();
    // When the actor lies on a thicker chest, the hips are higher above the ground.
    if (auto* hips = _actor.GetComponentInChildren<RootBoneRagdoll>(true)) hips->reach *= longest.x;
    // With thicker limbs, the zones by which others touch the actor must be wider too.
    const QelRagdoll* ragdoll = _actor.Ragdoll();
    if (!ragdoll || !ragdoll->root) return;
    const float wider = longest.Length();
    for (BoxCollider* zone : ragdoll->root->GetComponents<BoxCollider>())
        if (zone->IsTrigger()) zone->SetSize(Vector3::Scale(zone->Size(), {wider, 1, wider}));
}

void ActorSize::LetLimbsOverlap() {
    const QelRagdoll* ragdoll = _actor.Ragdoll();
    if (!proportions || !ragdoll) return;
    const auto limbs = ragdoll->GetColliders();
    for (Collider* limb : limbs)
        for (Collider* other : limbs)
            if (limb != other && limb->GetBounds().Intersects(other->GetBounds()))
                Physics().IgnoreCollision(*limb, *other);
}

Routine ActorSize::TryToReadAdjustmentFile(std::string fileName) {
    while (_actor.gameObjectType == GameObjectType::None) co_await NextFrame();
    const Files::Path path = CharacterEditor::SavePath() / Files::Path(fileName).filename();
    const auto set = Files::Exists(path) ? RecordFile::Load<BonesAdjustmentSet>(path) : std::nullopt;
    if (set) SetProportions(*set);
}

}  // namespace game
