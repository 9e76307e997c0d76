#include "online/play/PushGunThrowObject.h"

#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/base/Coroutine.h"
#include "engine/physics/Collision.h"

namespace game::TarnwickOnline {

void PushGunThrowObject::Give(game::InteractableGravyObject& thrown) {
    if (!thrown.qelRagdoll) return;
    for (const Ref<Body>& limb : thrown.qelRagdoll->rigidBodies) {
        if (!limb || limb == thrown.rb || limb->GetComponent<PushGunThrowObject>()) continue;
        limb->gameObject.SetLayer(Layer::Default);  // in this layer limbs collide with the limbs of others
        limb->gameObject.AddComponent<PushGunThrowObject>();
    }
}

void PushGunThrowObject::OnCollisionEnter(const Collision& collision) {
    GameObject& met = collision.Object();
    if (!Layer::IsBody(met.Layer()) || collision.contacts.empty()) return;
    auto* other = met.GetComponentInParent<game::InteractableGravyObject>();
    if (!other || transform.IsChildOf(other->transform)) return;
    other->TakeOver(false);
    if (other->HasRagdoll())
        CustomGameplayTools::InvokeActionForAllGameTypes(&game::InteractableGravyObject::ActivatRagdoll, other, {},
                                                         Target::All);
    constexpr float push = 100;  // newton seconds
    for (Body* body : other->GetComponentsInChildren<Body>()) {
        body->SetUsesGravity(true);
        body->AddForce(-collision.contacts.front().normal * push, ForceMode::Impulse);
    }
}

Routine PushGunThrowObject::DestroyMe() {
    co_await Seconds(2);
    gameObject.SetLayer(Layer::Ragdoll);
    Destroy(*this);
}

}  // namespace game::TarnwickOnline
