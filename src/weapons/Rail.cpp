#include "weapons/Rail.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "vehicles/CarController.h"

namespace game {

static CombatActorBase* ActorAt(const MyRope::Hit& hit) {
    return hit.transform->GetComponentInParent<CombatActorBase>(true);
}

static bool IsBusy(const CombatActorBase* actor) {
    return actor && actor->CurrentBehaviorType() > ActorBehaviorType::Default;
}

// Returns the body to join. If the object has none, it gets one that doesn't move.
Body& Rail::BodyAt(const MyRope::Hit& hit, const CombatActorBase* actor) const {
    if (actor)
        if (Body* own = actor->GetComponent<Body>()) return *own;
    if (hit.rigidbody) return *hit.rigidbody;
    Body* own = hit.transform->GetComponent<Body>();
    if (!own) own = &hit.transform->gameObject.AddComponent<Body>([](Body& made) { made.SetKinematic(true); });
    own->SetKinematic(true);
    return *own;
}

void Rail::Fix(int end, const MyRope::Hit& hit, const CombatActorBase* actor, Body& body) {
    Transform* hold = actor ? actor->ropePoint.Get() : nullptr;
    points[end]->SetParent(hold ? hold : hit.transform.Get());
    points[end]->SetPosition(hold ? hold->Position() : hit.point);
    ends = std::max(ends, end + 1);
    auto* thing = body.GetComponentInParent<InteractableGravyObject>(true);
    if (thing) {
        thing->rail = this;
        thing->AddRail(*this);
        gravyObjects[end] = thing;
    }
    if (auto* held = body.GetComponent<CombatActorBase>()) held->roped = true;
}

bool Rail::TrySetFirstPoint(const MyRope::Hit& hit) {
    const CombatActorBase* actor = ActorAt(hit);
    if (IsBusy(actor)) return false;
    firstRb = BodyAt(hit, actor);
    joint = firstRb->gameObject.AddComponent<FixedJoint>();
    Fix(0, hit, actor, *firstRb);
    return true;
}

bool Rail::TrySetSecondPoint(const MyRope::Hit& hit) {
    const CombatActorBase* actor = ActorAt(hit);
    if (IsStartGone() || IsBusy(actor)) return false;
    if (actor && actor->interactableGravyObject && actor->interactableGravyObject == gravyObjects[0]) return false;
    const auto* thing = hit.transform->GetComponentInParent<InteractableGravyObject>(true);
    if (hit.rigidbody == firstRb || hit.transform == firstRb->transform || (thing && gravyObjects[0] == thing))
        return false;
    secondRb = BodyAt(hit, actor);
    joint->Connect(secondRb.Get());
    Fix(1, hit, actor, *secondRb);
    line->gameObject.SetActive(true);
    for (const Ref<InteractableGravyObject>& each : gravyObjects)
        if (each) each->TakeOver(false);  // this device has to control both things, since the joint exists only here
    const auto carries = [](const Body& body) { return body.GetComponent<Trundor::CarController>() != nullptr; };
    if (carries(*firstRb) || carries(*secondRb))
        for (const Ref<InteractableGravyObject>& each : gravyObjects)
            if (each && !each->isVehicle) each->Attach(true);
    return true;
}

void Rail::Move(InteractableGravyObject& part, InteractableGravyObject& whole) {
    if (ends < 2) return;
    const int end = gravyObjects[1] == &part;
    if (gravyObjects[1 - end] == &whole) return Remove();
    (end == 0 ? firstRb : secondRb) = whole.rb;
    Fix(end, MyRope::Hit(part.transform, points[end]->Position()), nullptr, *whole.rb);
}

void Rail::Update() {
    if (ends < 2) return;
    if (!points[0] || !points[1] || !firstRb || !secondRb) return Remove();  // the thing at one end was destroyed
    line->points = {points[0]->Position(), points[1]->Position()};
}

void Rail::Remove() {
    LetGo();
    Destroy(gameObject);
}

void Rail::LetGo() {
    for (Ref<InteractableGravyObject>& thing : gravyObjects)
        if (thing) thing->RemoveRail(*this);
    gravyObjects.assign(2, {});
    if (joint) Destroy(*joint);
    joint = {};
    for (Ref<Transform>& point : points)
        if (point && !point->IsChildOf(transform)) Destroy(point->gameObject);
}

// Also cleans up when the map is cleared, which destroys the object without calling Remove.
void Rail::OnDestroy() { LetGo(); }

}  // namespace game
