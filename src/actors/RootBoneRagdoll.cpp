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

// The dead hang in the beam without being held, see GravityGunBase.
static bool HangsInBeam(const InteractableGravyObject& object) {
    const LocalPlayer* player = LocalPlayer::Instance();
    const IGravityGun* gun = player ? player->GravityGun() : nullptr;
    return gun && gun->interactableGravyObject == &object;
}

// Limbs that spring apart do not lift the body. Whoever was thrown flies, though, and who levitates rises.
void RootBoneRagdoll::StayDown() {
    const InteractableGravyObject& object = *interactableGravyObject;
    if (object.slung || object.LevitationActive || HangsInBeam(object)) return;
    if (const Vector3 velocity = rb->Velocity(); velocity.y > 0) rb->SetVelocity(velocity.WithY(0));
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

// The joints of the dead tremble on, and would never let them rest.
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
