#include "world/HouseFurnishing.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "world/BurnableObject.h"

namespace game {

void HouseFurnishing::Add(GameObject& thing, bool stands) {
    things.push_back({thing, thing.GetTransform().GetPose(), stands});
    thing.SetActive(false);
}

void HouseFurnishing::Start() { StartRoutine(Watch()); }

Routine HouseFurnishing::Watch() {
    for (;;) {
        Look();
        co_await Seconds(0.4f);
    }
}

void HouseFurnishing::Look() {
    const Camera* eyes = Camera::Main();  // null while the player is in a vehicle
    const Camera* viewer = eyes ? eyes : Camera::OnScreen();
    if (!viewer) return;
    const Vector3 from = viewer->transform.Position();
    const float distance = Vector3::Distance(house.ClosestPoint(from), from);
    // Things disappear farther away than they appear, so that they don't flicker for players at the limit.
    isNear = distance < (isNear ? within + 10 : within);
    Show(isNear || HoldsOthers());
}

void HouseFurnishing::ShowAt(Vector3 place) {
    for (auto* each : FindComponents<HouseFurnishing>())
        if (each->house.Contains(place)) each->Show(true);
}

void HouseFurnishing::Show(bool on) {
    // Chooses all things before it hides the first one, because this wakes those that lie on it.
    std::vector<const Thing*> changed;
    for (const Thing& thing : things) {
        if (!thing.object) continue;
        const bool isShown = thing.object->ActiveSelf();
        if (on ? !isShown : isShown ? IsUntouched(thing) : WasCarriedOut(thing)) changed.push_back(&thing);
    }
    for (const Thing* thing : changed) {
        Transform& object = thing->object->GetTransform();
        if (thing->object->ActiveSelf()) {
            thing->object->SetActive(false);
            object.SetPose(thing->place.position, thing->place.rotation);
            continue;
        }
        // In a room a friend may have opened a door meanwhile. Hinges take the pose in which they wake for that of the
        // closed door.
        const Pose now = object.GetPose();
        object.SetPose(thing->place.position, thing->place.rotation);
        thing->object->SetActive(true);
        object.SetPose(now.position, now.rotation);
        if (!thing->stands) continue;
        for (Body* body : thing->object->GetComponentsInChildren<Body>()) body->Sleep();
    }
}

bool HouseFurnishing::HoldsOthers() const {
    const auto needsNothing = [&](const Collider* solid) {
        const auto* person = solid->GetComponentInParent<CombatActorBase>();
        if (person && person->WasActive) return true;  // walks about
        return solid->transform.IsChildOf(transform) || std::ranges::any_of(things, [&](const Thing& thing) {
                   return thing.object && solid->transform.IsChildOf(thing.object->GetTransform()) &&
                          IsUntouched(thing);
               });
    };
    return !std::ranges::all_of(
        Physics().OverlapBox(house.center, house.extents, {}, Layer::Mask(Layer::GravyGunObject), Triggers::Ignore),
        needsNothing);
}

bool HouseFurnishing::WasCarriedOut(const Thing& thing) const {
    const Vector3 now = thing.object->GetTransform().Position();
    return !house.Contains(now) && Vector3::Distance(now, thing.place.position) >= 0.1f;
}

bool HouseFurnishing::IsUntouched(const Thing& thing) const {
    const Body* body = thing.object->GetComponent<Body>();
    const auto* movable = thing.object->GetComponent<InteractableGravyObject>();
    if (movable && !(movable->ropes.empty() && movable->AllRails.empty() && movable->GetTiedObjects().empty()))
        return false;
    if (const auto* wood = thing.object->GetComponent<BurnableObject>(); wood && wood->burned) return false;
    const Pose now = thing.object->GetTransform().GetPose();
    return (!body || body->IsSleeping()) && Vector3::Distance(now.position, thing.place.position) < 0.1f &&
           Quaternion::Angle(now.rotation, thing.place.rotation) < 4;
}

}  // namespace game
