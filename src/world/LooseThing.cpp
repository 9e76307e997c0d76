#include "world/LooseThing.h"

#include <algorithm>

#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "content/ObjectRestorer.h"
#include "content/SaveObject.h"
#include "core/Authority.h"
#include "core/FixedViews.h"
#include "core/UsualFrame.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collision.h"
#include "engine/physics/Joint.h"
#include "engine/physics/MovingFloor.h"
#include "vehicles/IVehicle.h"
#include "vehicles/ai/BaseAIControl.h"
#include "vehicles/kit/Trailer.h"
#include "world/WayOut.h"

namespace game {

namespace {

constexpr double askAgain = 0.5;     // seconds
constexpr float noticeable = 0.05f;  // metres; things settle a little when a map begins

bool HasMoved(const SharedMapThing& thing) {
    return Vector3::Distance(thing.transform.LocalPosition(), thing.authored.position) > noticeable ||
           Quaternion::Angle(thing.transform.LocalRotation(), thing.authored.rotation) > 2;
}

// Whether it is a car, a craft, a trailer or a horse that stays where the player leaves it. Cars with computer drivers
// begin anew with the map.
bool IsParked(const SharedMapThing& thing) {
    const bool isTrailer = thing.GetComponent<Trundor::Trailer>();
    return (isTrailer || thing.GetComponentInChildren<IVehicle>(true)) && !thing.GetComponent<Trundor::BaseAIControl>();
}

// Marks that one of the map's vehicles was there when the map began.
class ParkingSpot : public Component {
public:
    Vector3 from;
};

}  // namespace

void LooseThing::ShareAll(const Scene& scene) {
    int last = FixedView::FirstLooseThing - 1;
    std::vector<const SharedMapThing*> vehicles;
    for (const Transform* root : scene.Roots()) {
        for (auto* thing : root->gameObject.GetComponentsInChildren<InteractableGravyObject>(true)) {
            // Things of the map itself are not stored in saves.
            if (auto* saved = thing->GetComponent<SaveObject>()) DestroyNow(*saved);
            if (ViewOf(thing->gameObject)) continue;
            auto& loose = thing->gameObject.AddComponent<LooseThing>();
            loose.thing = thing;
            loose.hinge = thing->GetComponent<Joint>();
            thing->gameObject.AddComponent<NetworkView>().observed = {Ref<Streamed>(loose)};
        }
        for (auto* thing : root->gameObject.GetComponentsInChildren<SharedMapThing>(true)) {
            thing->authored = {thing->transform.LocalPosition(), thing->transform.LocalRotation()};
            if (IsParked(*thing)) vehicles.push_back(thing);
        }
        for (auto* view : root->gameObject.GetComponentsInChildren<NetworkView>(true)) {
            if (view->Id()) continue;
            while (std::ranges::count(FixedView::amongLooseThings, ++last)) continue;
            view->SetId(last);
        }
    }
    if (vehicles.empty()) return;
    GameObject& spots = GameObject::Create("Parking Spots");
    for (const SharedMapThing* vehicle : vehicles) NoteVehicle(*vehicle, spots);
}

void LooseThing::Touch() {
    const double now = touchedAt = Time().RealNow();
    if (thing->IsMine() || thing->holded || now < askedAt + askAgain || thing->IsNeededAtOwner()) return;
    askedAt = now;
    thing->TakeOver(false);
}

// Pushes aside an actor who follows the player or hugs him. Such actors come close and then stand still, and would bar
// doors and bridges.
static void PushCompanion(CombatActorBase& actor, Vector3 way, float speed) {
    constexpr float fastest = 10;  // metres a second; a player who is thrown against a friend doesn't send him far away
    const ActorBehaviorType behaviour = actor.CurrentBehaviorType();
    const bool comesClose = behaviour == ActorBehaviorType::GangMember || behaviour == ActorBehaviorType::Angel;
    if (!comesClose || !actor.isActive || actor.roped) return;
    if (actor.isFighting) actor.ActorNavMeshAgent->EnableAgent();  // the agent is off while the actor hugs
    actor.ActorNavMeshAgent->SetVelocity(way.WithY(0).Normalized() * std::min(speed, fastest));
}

void LooseThing::WalkInto(const ControllerHit& hit, float speed, float push) {
    if (!hit.body) return;
    // Things that the player stands on or that lean on him are left to others.
    constexpr float noticeable = 0.002f;  // metres of a frame
    const float pushed = -Vector3::Dot(hit.moveDirection.WithY(0), hit.normal) * hit.moveLength;
    if (pushed > noticeable) RunInto(hit.body->gameObject);
    // Every device has its own rubble. The ball of a soccer match is shared, and feels the player's feet by itself.
    const auto* thing = hit.body->GetComponentInParent<InteractableGravyObject>();
    if (thing ? !thing->IsMine() : IsShared(hit.body->gameObject)) return;
    // The body of an actor who lies on the ground is one of his limbs.
    auto* actor = pushed > noticeable ? hit.body->GetComponent<CombatActorBase>() : nullptr;
    if (actor) PushCompanion(*actor, -hit.normal, speed);
    // A long frame stands for several usual ones. But a light thing is out of reach after the first pushes, or a milk
    // carton would fly five times as fast at twelve frames a second.
    constexpr float away = 0.3f;  // part of the player's speed with which a thing gets away from him
    const float gained = push / hit.body->Mass() * Time().PhysicsStep();  // by one push, as a part of his speed
    const float pushes = std::min(Time().Delta() / UsualFrame, std::max(away / gained, 1.0f));
    hit.body->AddForceAt((hit.moveDirection + Vector3::Up * 0.35f) * (speed * push * pushes), hit.point);
}

bool LooseThing::IsPushed() const { return touchedAt > 0 && Time().RealNow() < touchedAt + 0.3; }

std::vector<MovedCar> LooseThing::FindMovedCars() {
    std::vector<MovedCar> cars;
    for (const SharedMapThing* car : FindComponents<SharedMapThing>()) {
        const auto* thing = car->GetComponent<InteractableGravyObject>();
        if (!thing || !IsParked(*car)) continue;
        const auto* trailer = car->GetComponent<Trundor::Trailer>();
        MovedCar found;
        found.from = car->authored.position;
        found.position = car->transform.LocalPosition();
        found.rotation = car->transform.LocalRotation();
        found.scale = car->transform.LocalScale();
        found.Hitched = trailer && trailer->ConnectedToCar;
        SaveObject::SaveAttachments(found, *thing);
        const bool isTreated = found.scale != Vector3::One || found.Hitched || found.fixKinemtic ||
                               !found.Welds.empty() || !found.rocketsPositions.empty() ||
                               !found.ballonsPositions.empty() || !found.abstractNestedObjects.empty();
        if (HasMoved(*car) || isTreated) cars.push_back(found);
    }
    std::vector<Vector3> there;
    for (const SharedMapThing* thing : FindComponents<SharedMapThing>(true)) there.push_back(thing->authored.position);
    for (const ParkingSpot* spot : FindComponents<ParkingSpot>(true))
        if (!std::ranges::count(there, spot->from)) {
            MovedCar& gone = cars.emplace_back();
            gone.from = spot->from;
            gone.Removed = true;
        }
    return cars;
}

void LooseThing::NoteVehicle(const SharedMapThing& vehicle, GameObject& spot) {
    const Vector3 from = vehicle.authored.position;
    if (std::ranges::none_of(spot.GetComponents<ParkingSpot>(), [&](auto* each) { return each->from == from; }))
        spot.AddComponent<ParkingSpot>().from = from;
}

std::vector<Ref<InteractableGravyObject>> LooseThing::Park(const std::vector<MovedCar>& cars,
                                                           ObjectRestorer& restorer) {
    std::vector<Ref<InteractableGravyObject>> parked;
    std::vector<GameObject*> lost;
    std::vector<Trundor::Trailer*> hitched;
    std::vector<std::pair<GameObject*, const std::vector<SavedWeld>*>> welded;
    for (SharedMapThing* car : FindComponents<SharedMapThing>()) {
        auto* thing = car->GetComponent<InteractableGravyObject>();
        if (!thing || !IsParked(*car)) continue;
        for (const MovedCar& saved : cars) {
            if (Vector3::Distance(car->authored.position, saved.from) >= noticeable) continue;
            if (saved.Removed) lost.push_back(&car->gameObject);
            if (saved.Removed || !restorer.RestoreVehicle(*thing, saved)) continue;
            parked.emplace_back(thing);
            auto* trailer = saved.Hitched ? car->GetComponent<Trundor::Trailer>() : nullptr;
            if (trailer) hitched.push_back(trailer);
            welded.emplace_back(&car->gameObject, &saved.Welds);
        }
    }
    // Something may be in the place of a lost vehicle now, such as the floor of a house or another vehicle.
    const auto isLeftThere = [&](const InteractableGravyObject* thing) {
        return thing->GetComponent<SharedMapThing>()
                   ? std::ranges::count(parked, thing, &Ref<InteractableGravyObject>::Get) > 0
                   : thing->GetComponentInParent<SaveObject>(true) != nullptr;
    };
    constexpr float margin = 0.5f;  // metres; vehicles stand on wheels, which have no colliders
    for (GameObject* vehicle : lost)
        if (std::ranges::any_of(FindThingsIn(*vehicle, margin), isLeftThere)) Destroy(*vehicle);
    // Trailers and welds need all vehicles at their places.
    for (Trundor::Trailer* trailer : hitched) trailer->ConnectNearest();
    for (const auto& [car, welds] : welded) restorer.RestoreWelds(*car, *welds);
    return parked;
}

void LooseThing::TakeHome(DrawingData& stroke, const Transform& surface) {
    const Transform* parent = nullptr;
    for (const Transform* part = &surface; part; part = parent) {
        parent = part->Parent();
        const auto* thing = part->GetComponent<SharedMapThing>();
        // Saves contain where moving floors and the map's vehicles are.
        if (part->GetComponent<MovingFloor>() || (thing && IsParked(*thing))) return;
        if (!thing) continue;
        const auto& [place, turn] = thing->authored;
        stroke.Move(part->GetPose(),
                    parent ? Pose{parent->TransformPoint(place), parent->Rotation() * turn} : thing->authored);
    }
}

void LooseThing::Stream(NetworkStream& stream) {
    if (stream.IsWriting()) {
        if (!moved && !HasMoved(*this)) return;
        stream.Write(bool(hinge));
    } else if (!stream.Read<bool>() && hinge) {
        Destroy(hinge);  // the door was torn off
    }
    moved = true;
    for (Streamed* part : GetComponents<Streamed>())  // a car also streams how it is driven
        if (part != this) stream.Pass(*part);
}

}  // namespace game
