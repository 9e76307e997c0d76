#include "weapons/MyRope.h"

#include <algorithm>
#include <set>

#include "actors/CombatActorBase.h"
#include "catalogue/IGravityGun.h"
#include "catalogue/InteractableGravyObject.h"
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
    if (!isRod && !fromSave) SetLength(rope->Length() * 0.8f);
    return true;
}

void MyRope::Move(InteractableGravyObject& part, InteractableGravyObject& whole) {
    if (std::ranges::count(interactableGravyObjects, Ref(whole))) return Destroy(gameObject);
    std::ranges::replace(interactableGravyObjects, Ref(part), Ref(whole));
    whole.ropes.emplace_back(this);
    // A rope that holds a person's limb would not slow the vehicle down.
    const auto hold = [&](const Hit& hit, const Ref<CombatActorBase>& actor) -> Transform& {
        return hit.transform->IsChildOf(part.transform) ? part.transform : HoldOf(hit, actor.Get());
    };
    const float metres = rope->Length();
    rope->Tie(hold(firstHit, firstActor), rope->FirstPoint(), hold(secondHit, secondActor), rope->SecondPoint());
    rope->SetLength(metres);
}

void MyRope::SetLength(float metres) {
    constexpr float strained = 0.1f;  // metres by which a rope may be stretched while its ends rest
    excess = isRod ? 0 : std::max(rope->Length() - metres, 0.0f);
    if (fromSave && excess < strained) excess = 0;  // otherwise it would be let out with each load
    rope->SetLength(metres + excess);
    if (excess > 0) StartRoutine(NewLenght());
}

// Pulls the ends together at a metre a second, as soon as one of them can move: people who stand and frozen things
// can't. Stops when the ends don't follow.
Routine MyRope::NewLenght() {
    constexpr float behind = 0.2f, tight = 0.03f;  // metres; things follow a pull with a delay
    for (; rope->IsTied() && excess > 0; co_await NextFrame()) {
        if (!rope->PullsBodies()) continue;
        if (LetOutStretched(behind)) excess = 0;
        const float step = std::min(excess, Time().Delta());
        rope->SetLength(rope->Length() - step);
        excess -= step;
    }
    co_await Seconds(1);
    LetOutStretched(tight);
}

// Lets out the ropes that are stretched by more than `much` metres, of all that hang together with this one. Returns
// whether there were any. Something else holds their ends apart, such as another rope, a weld, or the ground, and would
// shake them for ever.
bool MyRope::LetOutStretched(float much) {
    std::set<MyRope*> ropes{this};
    const auto add = [&](const InteractableGravyObject& thing) {
        for (const Ref<MyRope>& each : thing.ropes)
            if (each) ropes.insert(each.Get());
    };
    for (const Ref<InteractableGravyObject>& end : interactableGravyObjects) {
        if (!end) continue;
        add(*end);
        for (const InteractableGravyObject* tied : end->GetTiedObjects()) add(*tied);
    }
    bool any = false;
    for (MyRope* each : ropes) {
        if (each->isRod || !each->rope->IsTied() || !each->rope->PullsBodies()) continue;
        const float distance = Vector3::Distance(each->rope->FirstPoint(), each->rope->SecondPoint());
        if (distance < each->rope->Length() + much) continue;
        each->rope->SetLength(distance);
        each->excess = 0;
        any = true;
    }
    return any;
}

bool MyRope::IsOverstretched() const {
    constexpr float much = 0.2f;  // metres; things follow a pull with a delay
    return rope->IsTied() && Vector3::Distance(rope->FirstPoint(), rope->SecondPoint()) > rope->Length() + much;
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
