#include "online/play/PushGunThrowObject.h"

#include <algorithm>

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
    constexpr float push = 100, fastest = 15;  // newton seconds; metres a second
    const Vector3 way = -collision.contacts.front().normal;
    for (Body* body : other->GetComponentsInChildren<Body>()) {
        body->SetUsesGravity(true);
        // Many limbs may hit a light thing at once. Together they don't shoot it out of sight.
        const float missing = std::max(fastest - Vector3::Dot(body->Velocity(), way), 0.0f);
        body->AddForce(way * std::min(push, missing * body->Mass()), ForceMode::Impulse);
    }
}

Routine PushGunThrowObject::DestroyMe() {
    co_await Seconds(2);
    gameObject.SetLayer(Layer::Ragdoll);
    Destroy(*this);
}

}  // namespace game::TarnwickOnline
