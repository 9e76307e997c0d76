#include "modes/party/MergeMachineSpot.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ItemPicture.h"
#include "catalogue/WeaponGravyGun.h"
#include "core/LoggerHelper.h"
#include "engine/anim/Animator.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Resources.h"
#include "engine/physics/Joint.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "world/ObjectShaker.h"

namespace game {

// Puts the parts of a carried character, which hangs in some posture, back to the pose that it has in the catalogue.
static void Straighten(Transform& part, const Transform& original) {
    for (const Transform* child : original.Children())
        if (Transform* own = part.Find(child->Name())) {
            own->SetLocalPose(child->LocalPosition(), child->LocalRotation());
            Straighten(*own, *child);
        }
}

void MergeMachineSpot::OnTriggerEnter(Collider& other) {
    auto* actor = held ? nullptr : other.GetComponentInParent<CombatActorBase>();
    if (!actor || actor->gameObjectType != NeededObjectType || actor->dead || actor->freezed) return;
    InteractableGravyObject* body = actor->interactableGravyObject.Get();
    if (!body || !body->holded) return;
    if (const auto gun = WeaponGravyGun::Instance()) gun->Release();
    body->SetHolded(false);
    for (InteractableGravyObject* tied : body->GetTiedObjects())
        if (tied->holded) tied->Throw();  // the gun had taken them along
    SetObject(actor->gameObject);
}

void MergeMachineSpot::SetObject(engine::GameObject& object) {
    held = object;
    RemoveObjectLogic(object);
    if (auto* registry = GameObjectManager::Instance()) {
        std::erase(registry->placed, Ref<engine::GameObject>(object));  // clearing the map must not remove it any more
        if (const auto* original = Resources().Load<engine::GameObject>(
                TemplatePath(registry->GetCategoryByType(NeededObjectType), NeededObjectType)))
            Straighten(object.GetTransform(), original->GetTransform());
    }
    if (onSetObject) onSetObject(NeededObjectType);
}

// Keeps the figure in place: its body, which is removed only at the end of the frame, may move it once more.
void MergeMachineSpot::LateUpdate() {
    if (held) held->GetTransform().SetPose(transform.Position(), transform.Rotation());
}

// Removes all components except those that draw and animate the figure.
void MergeMachineSpot::RemoveObjectLogic(engine::GameObject& object) {
    if (auto* actor = object.GetComponent<CombatActorBase>()) actor->fire.DisableFireEffect();
    if (auto* body = object.GetComponent<InteractableGravyObject>()) body->RemoveAllBaloons();
    for (Joint* joint : object.GetComponentsInChildren<Joint>(true)) Destroy(*joint);
    for (Component* part : object.GetComponentsInChildren<Component>(true))
        if (!dynamic_cast<Renderer*>(part) && !dynamic_cast<Animator*>(part) && !dynamic_cast<Joint*>(part) &&
            !dynamic_cast<Transform*>(part))
            Destroy(*part);
    if (auto* animator = object.GetComponentInChildren<Animator>(true)) {
        animator->SetEnabled(true);
        animator->SetTrigger("Idle");
    }
}

void MergeMachineSpot::SetObjectType(game::GameObjectType type) {
    NeededObjectType = type;
    RedrawIcon();
}

void MergeMachineSpot::RedrawIcon() {
    if (!_objectIcon) return;
    _objectIcon->sprite = ItemPicture::Of(NeededObjectType);
    if (!_objectIcon->sprite)
        LoggerHelper::LogError("MergeMachine", "Icon " + std::string(NameOf(NeededObjectType)) + " not found");
}

// --- The vacuum ---

void MergeMachineSpot::StartClearSpot(float vacuumOffset) {
    if (_vacuumFx) {
        _vacuumFx->gameObject.SetActive(true);
        _vacuumFx->Play();
    }
    _vacuumEffectCoroutine.Stop();
    _vacuumEffectCoroutine = StartRoutine(VacuumEffectCoroutine(vacuumOffset));
}

Routine MergeMachineSpot::VacuumEffectCoroutine(float offset) {
    std::vector<Ref<Renderer>> parts;
    if (held)
        for (Renderer* part : held->GetComponentsInChildren<Renderer>())
            if (dynamic_cast<MeshRenderer*>(part) || dynamic_cast<SkinnedMeshRenderer*>(part)) parts.emplace_back(part);
    if (_shaker) _shaker->StartShake();
    for (float elapsed = 0; elapsed < _vacuumEffectDuration;) {
        elapsed += Time().Delta();
        const float pull = std::min(elapsed / _vacuumEffectDuration, 1.0f);
        for (const Ref<Renderer>& part : parts) {
            if (!part) continue;
            for (int i = 0; i < int(part->materials.size()); ++i) {
                part->OwnMaterial(i).pull = pull;
                part->OwnMaterial(i).pullHeight = offset;
            }
        }
        co_await NextFrame();
    }
}

void MergeMachineSpot::ClearSpot() {
    if (held) Destroy(*held);
    held = {};
    NeededObjectType = game::GameObjectType::None;  // no character is accepted until the next pair is set
}

}  // namespace game
