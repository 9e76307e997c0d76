#include "actors/RootBoneRagdoll.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/IGravityGun.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "core/UsualFrame.h"
#include "engine/base/Clock.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/LocalPlayer.h"

namespace game {

void RootBoneRagdoll::Start() {
    if (!interactableGravyObject)
        interactableGravyObject = Ref<InteractableGravyObject>(GetComponentInParent<InteractableGravyObject>(true));
    rb = Ref<Body>(GetComponent<Body>());
}

// Whether the gravity gun carries the object. For dead actors `holded` is false then, see GravityGunBase.
static bool HangsInBeam(const InteractableGravyObject& object) {
    const LocalPlayer* player = LocalPlayer::Instance();
    const IGravityGun* gun = player ? player->GravityGun() : nullptr;
    return gun && gun->interactableGravyObject == &object;
}

// Whether something may lift the object: it was thrown, levitates or is carried.
static bool MayRise(const InteractableGravyObject& object) {
    return object.slung || object.LevitationActive || HangsInBeam(object);
}

// Keeps limbs that spring apart from lifting the body.
void RootBoneRagdoll::StayDown() {
    constexpr float slow = 0.05f;  // metres a second; a body that rests must not be changed, as that would wake it
    if (MayRise(*interactableGravyObject)) return;
    const float left = 1 - Time().PhysicsStep() / UsualPhysicsStep;  // part of the speed that this step leaves
    if (const Vector3 velocity = rb->Velocity(); velocity.y > slow) rb->SetVelocity(velocity.WithY(velocity.y * left));
}

void RootBoneRagdoll::PhysicsStep() {
    InteractableGravyObject* object = interactableGravyObject.Get();
    if (!object || !rb || rb->IsKinematic() || object->holded) return;
    if (!object->IsMine() && !ViewOf(object->gameObject)->IsAskedFor()) return;
    StayDown();
    if (!object->combatActor) return;
    if (object->combatActor->dead && object->combatActor->checkDeathGetUp) return LieStill();
    if (!object->qelRagdoll || object->qelRagdoll->State() != RagdollState::Ragdolled) return;
    if (object->Floats() || !RestsOnSomething()) return;
    t += Time().PhysicsStep();
    if (t < 2) return;
    t = 0;
    CustomGameplayTools::InvokeActionForAllGameTypes(&InteractableGravyObject::GettingUp, object, {}, Target::All);
}

// Lets the limbs of a dead actor fall asleep once the hips are at rest, as trembling joints would keep them awake
// forever.
void RootBoneRagdoll::LieStill() {
    constexpr float slow = 0.15f;  // metres a second; a falling body is faster after one step
    // Seconds of rest until then. After a sleep, fewer are enough: an actor who stands beside the body touches it with
    // every breath, and so wakes it.
    constexpr float patience = 1, afterSleep = 0.2f;
    const InteractableGravyObject& object = *interactableGravyObject;
    if (rb->IsSleeping()) {
        t = patience - afterSleep;
        return;
    }
    t = rb->Velocity().Length() < slow && !MayRise(object) ? t + Time().PhysicsStep() : 0;
    if (t < patience || !object.qelRagdoll) return;
    for (const Ref<Body>& limb : object.qelRagdoll->rigidBodies)
        if (limb) limb->Sleep();
}

bool RootBoneRagdoll::RestsOnSomething() const {
    const uint32_t ground = ~Layer::Mask(Layer::Character, Layer::Ragdoll);
    const Transform& person = interactableGravyObject->transform;
    const float grown = reach * person.LocalScale().y;
    // The hips of a character that kneels, or hangs with its feet on the ground, are higher. A car may also drag it.
    constexpr float slow = 0.15f;  // metres a second
    if (rb->Velocity().Length() < slow &&
        Physics().Raycast({transform.Position(), Vector3::Down}, 2 * grown, ground, Triggers::Ignore))
        return true;
    const auto near = Physics().OverlapSphere(transform.Position(), grown, ground, Triggers::Ignore);
    return std::ranges::any_of(near, [&](Collider* each) { return !each->transform.IsChildOf(person); });
}

}  // namespace game
