#include "actors/RootBoneRagdoll.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/IGravityGun.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/base/Clock.h"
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

// Keeps limbs that spring apart from lifting the body. Bodies that were thrown or levitate may rise.
void RootBoneRagdoll::StayDown() {
    constexpr float slow = 0.05f;  // metres a second; a body that rests must not be changed, as that would wake it
    const InteractableGravyObject& object = *interactableGravyObject;
    if (object.slung || object.LevitationActive || HangsInBeam(object)) return;
    if (const Vector3 velocity = rb->Velocity(); velocity.y > slow) rb->SetVelocity(velocity.WithY(0));
}

void RootBoneRagdoll::PhysicsStep() {
    InteractableGravyObject* object = interactableGravyObject.Get();
    if (!object || !rb || rb->IsKinematic() || object->holded) return;
    if (!object->IsMine()) return;
    StayDown();
    if (!object->combatActor) return;
    if (object->combatActor->dead) return LieStill();
    if (!object->qelRagdoll || object->qelRagdoll->State() != RagdollState::Ragdolled) return;
    if (object->height < float(object->baloons.size()) || !RestsOnSomething()) return;
    t += Time().PhysicsStep();
    if (t < 2) return;
    t = 0;
    CustomGameplayTools::InvokeActionForAllGameTypes(&InteractableGravyObject::GettingUp, object, {}, Target::All);
}

// Puts the limbs of a dead actor to sleep, as trembling joints would keep them awake forever.
void RootBoneRagdoll::LieStill() {
    if (rb->IsSleeping()) return;
    t = rb->Velocity().Length() < 0.2f && RestsOnSomething() ? t + Time().PhysicsStep() : 0;
    if (t < 1) return;
    t = 0;
    const QelRagdoll* ragdoll = interactableGravyObject->qelRagdoll.Get();
    if (!ragdoll) return;
    for (const Ref<Body>& limb : ragdoll->rigidBodies)
        if (limb) limb->Sleep();
}

bool RootBoneRagdoll::RestsOnSomething() const {
    const uint32_t ground = ~Layer::Mask(Layer::Character, Layer::Ragdoll);
    const Transform& person = interactableGravyObject->transform;
    const float grown = reach * person.LocalScale().y;
    const auto near = Physics().OverlapSphere(transform.Position(), grown, ground, Triggers::Ignore);
    return std::ranges::any_of(near, [&](Collider* each) { return !each->transform.IsChildOf(person); });
}

}  // namespace game
