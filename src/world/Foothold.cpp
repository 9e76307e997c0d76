#include "world/Foothold.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/Catalogue.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/base/Coroutine.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/PhysicsWorld.h"
#include "vehicles/craft/FlyController.h"
#include "vehicles/kit/Car.h"

namespace game {

void Foothold::OnEnable() { StartRoutine(Watch()); }

Routine Foothold::Watch() {
    for (;; co_await Seconds(0.3f)) {
        const bool lies = LiesAlive();
        if (!(lies || StandsFirm()) || !MovesHere(gameObject)) {
            isOnGround = false;
        } else if (lies || !isOnGround) {
            FindGround();
        } else if (HasLostGround()) {
            isOnGround = false;
            Fall();
        }
        if (isOnGround && !lies && ground->GetComponent<MovingFloor>()) co_await Ride();
    }
}

// Takes the thing along while it stands on a moving floor, and also while it dies and tips over there.
Routine Foothold::Ride() {
    for (;; groundPlace = ground->Position()) {
        const Pose before = ground->GetPose();
        co_await NextFrame();
        if (!ground || !MovesHere(gameObject)) co_return;
        if (!StandsFirm() && !TipsOver()) co_return KeepVelocity();
        const Pose place = ground->GetComponent<MovingFloor>()->Carry(transform.GetPose(), before);
        transform.SetPose(place.position, place.rotation);
    }
}

// Whether this is an actor that lies and will get up again. Its ground must be known by then, as it may be taken away
// in the moment in which the actor gets up.
bool Foothold::LiesAlive() const {
    const auto* thing = GetComponent<InteractableGravyObject>();
    return thing && thing->HasRagdoll() && thing->qelRagdoll->IsRagdolled() && thing->rootBone && thing->combatActor &&
           !thing->combatActor->dead;
}

// Whether the actor walks or hunts. One that is awake stands still while it has no target.
static bool Walks(const CombatActorBase& actor) {
    return actor.isActive && (actor.currentTarget || actor.walk.Velocity() != Vector3::Zero);
}

// Whether the thing stands by itself. One that the player has frozen hangs where it is.
bool Foothold::StandsFirm() const {
    const auto* thing = GetComponent<InteractableGravyObject>();
    if (!thing || !thing->rb || !thing->rb->IsKinematic() || thing->fixKinematic || thing->holded) return false;
    const CombatActorBase* actor = thing->combatActor.Get();
    if (!actor) return true;
    return !Walks(*actor) && !actor->dead && !actor->Flies() && !thing->LevitationActive && !thing->LyingDown &&
           !(thing->HasRagdoll() && thing->qelRagdoll->IsRagdolled());
}

// Whether this is a creature that has just died on its feet and doesn't lie yet.
bool Foothold::TipsOver() const {
    const auto* thing = GetComponent<InteractableGravyObject>();
    return thing && thing->combatActor && thing->combatActor->dead && !thing->HasRagdoll() && thing->rb &&
           thing->rb->IsKinematic() && !thing->fixKinematic;
}

// Makes the thing fall. An actor loses his footing and gets up again where he lies, but a rail holds him up.
void Foothold::Fall() {
    auto& thing = *GetComponent<InteractableGravyObject>();
    if (thing.combatActor) {
        const bool isTied = thing.rail || !thing.ropes.empty();
        if (!isTied) thing.Grab(false);  // this would also grab what he is tied to, and thaw it
        if (!thing.rail) thing.ActivatRagdoll();
        thing.Throw();
    } else {
        thing.waitKinematic = false;
        thing.SetRbKinematic(false);
    }
    KeepVelocity();
}

// Gives a thing that has begun to fall the velocity of its ground. Otherwise a truck would drive off under it.
void Foothold::KeepVelocity() {
    auto* thing = GetComponent<InteractableGravyObject>();
    if (!thing) return;  // the thing has just been glued to a vehicle
    const auto* carrier = ground ? ground->GetComponent<Body>() : nullptr;
    const Vector3 velocity = carrier ? carrier->Velocity() : Vector3::Zero;
    if (thing->HasRagdoll())
        thing->qelRagdoll->Push(velocity, ForceMode::VelocityChange);
    else
        thing->AddForceToRigidbody(velocity, ForceMode::VelocityChange);
}

// Furniture that is inactive because no player is near still counts as ground. A car doesn't while its driver steps on
// the gas, nor does a craft with a pilot: an actor that stands on it would hold it like a post.
bool Foothold::HasLostGround() const {
    constexpr float noticeable = 0.15f;  // metres
    const auto* car = ground ? ground->GetComponent<Trundor::Car>() : nullptr;
    const auto* craft = ground ? ground->GetComponent<FlyController>() : nullptr;
    return !ground || (car && car->CurrentAcceleration > 0) || (craft && craft->playerIn) ||
           Vector3::Distance(ground->Position(), groundPlace) > noticeable;
}

// Metres by which a thing reaches below its place: a long bomb stands on its nose, far below its middle.
static float DepthOf(const Foothold& thing) {
    if (thing.GetComponent<CombatActorBase>()) return 0;  // the place of an actor is at its feet
    float depth = 0;
    for (const Collider* part : thing.GetComponentsInChildren<Collider>())
        if (!part->IsTrigger()) depth = std::max(depth, thing.transform.Position().y - part->GetBounds().Min().y);
    return depth;
}

void Foothold::FindGround() {
    constexpr float above = 0.3f;  // metres
    const float reach = 1.2f + DepthOf(*this);
    const Vector3 place =
        LiesAlive() ? GetComponent<InteractableGravyObject>()->rootBone->Position() : transform.Position();
    isOnGround = false;
    float nearest = reach;
    for (const RaycastHit& hit :
         Physics().RaycastAll({place + Vector3::Up * above, Vector3::Down}, reach,
                              Layer::Mask(Layer::Default, Layer::GravyGunObject, Layer::Enemy), Triggers::Ignore)) {
        if (hit.distance >= nearest || hit.collider->transform.IsChildOf(transform)) continue;
        nearest = hit.distance;
        ground = Ref<Transform>(hit.body ? hit.body->transform : hit.collider->transform);
        groundPlace = ground->Position();
        isOnGround = true;
    }
}

namespace {

void AddFoothold(GameObjectType, const CatalogueRow&, GameObject& root) { root.AddComponent<Foothold>(); }
const ArchetypePart actors[] = {{"humanoid", 960, AddFoothold},
                                {"creature", 960, AddFoothold},
                                {"animal", 960, AddFoothold},
                                {"picture monster", 960, AddFoothold}};

}  // namespace

}  // namespace game
