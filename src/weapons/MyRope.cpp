#include "weapons/MyRope.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/IGravityGun.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "player/LocalPlayer.h"
#include "player/MessageOnTheScreen.h"

namespace game {

namespace {

// Returns the object that holds the end. For an actor it is his rope point, which follows him both upright and as a
// ragdoll.
Transform& HoldOf(const MyRope::Hit& hit, const CombatActorBase* actor) {
    return actor && actor->ropePoint ? *actor->ropePoint : *hit.transform;
}

Vector3 PointOf(const MyRope::Hit& hit, const CombatActorBase* actor) {
    return actor && actor->ropePoint ? actor->ropePoint->Position() : hit.point;
}

CombatActorBase* Bind(const Transform& object) {
    if (object.Tag() != "Enemy" && object.Tag() != "Allies" && object.gameObject.Layer() != Layer::Ragdoll)
        return nullptr;
    auto* actor = object.GetComponentInParent<CombatActorBase>(true);
    if (actor) actor->SetRoped();
    return actor;
}

}  // namespace

MyRope::Hit::Hit(const RaycastHit& hit)
    : transform(hit.Object().GetTransform()), point(hit.point), rigidbody(hit.body) {}

void MyRope::SetStartPoint(const Hit& hit) {
    firstHit = hit;
    firstActor = Ref<CombatActorBase>(Bind(*hit.transform));
}

bool MyRope::SetEndPoint(const Hit& hit) {
    if (IsStartGone()) return false;
    auto* first = firstHit.transform->GetComponentInParent<InteractableGravyObject>(true);
    auto* second = hit.transform->GetComponentInParent<InteractableGravyObject>(true);
    if (hit.transform == firstHit.transform || (first && first == second)) {
        if (auto* message = MessageOnTheScreen::Instance()) message->ShowMesage("Select another object");
        return false;
    }
    secondHit = hit;
    secondActor = Ref<CombatActorBase>(Bind(*hit.transform));
    for (InteractableGravyObject* thing : {first, second}) {
        if (!thing) continue;
        interactableGravyObjects.emplace_back(thing);
        thing->TakeOver(false);  // this device has to control both things, since the rope pulls them here
        thing->ropes.emplace_back(this);
    }
    rope->stiff = isRod;
    rope->Tie(HoldOf(firstHit, firstActor.Get()), PointOf(firstHit, firstActor.Get()),
              HoldOf(secondHit, secondActor.Get()), PointOf(secondHit, secondActor.Get()));
    gameObject.SetActive(true);
    for (InteractableGravyObject* thing : {first, second})
        if (thing && thing->rb && !thing->fixKinematic && !thing->combatActor) thing->SetRbKinematic(false);
    if (!isRod && !fromSave) StartRoutine(NewLenght());
    return true;
}

// Pulls the ends together by a fifth of the length, at a metre a second. Stops when they don't follow, as something
// else holds them apart: another rope, a weld, or the ground. A rope that is too short would shake them for ever. What
// the player has frozen follows once it is let down.
Routine MyRope::NewLenght() {
    constexpr float behind = 0.2f;  // metres
    const float target = rope->Length() * 0.8f;
    const auto isFrozen = [](const auto& thing) { return !thing || thing->IsFrozen(); };
    while (rope->IsTied() && rope->Length() > target) {
        if (std::ranges::all_of(interactableGravyObjects, isFrozen)) {
            co_await NextFrame();
            continue;
        }
        const float distance = Vector3::Distance(rope->FirstPoint(), rope->SecondPoint());
        const bool follow = distance < rope->Length() + behind;
        rope->SetLength(follow ? std::max(target, rope->Length() - Time().Delta()) : distance);
        if (!follow) co_return;
        co_await NextFrame();
    }
}

void MyRope::Update() {
    if (!rope->IsTied()) Destroy(gameObject);  // the thing at one end was destroyed
}

void MyRope::OnDestroy() {
    const LocalPlayer* player = LocalPlayer::Instance();
    const IGravityGun* gun = player ? player->GravityGun() : nullptr;
    for (const Ref<InteractableGravyObject>& thing : interactableGravyObjects) {
        if (!thing) continue;
        std::erase_if(thing->ropes, [this](const Ref<MyRope>& each) { return each == this; });
        if (!gun || gun->interactableGravyObject != thing) thing->SetHolded(false);
        thing->LetWalkAgain();
    }
    // A rope that has only its first end isn't in the list of any thing yet.
    if (firstActor && firstActor->interactableGravyObject) firstActor->interactableGravyObject->LetWalkAgain();
}

}  // namespace game
