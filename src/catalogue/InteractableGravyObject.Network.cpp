#include "catalogue/InteractableGravyObject.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "actors/CombatActorBase.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/NetworkView.h"
#include "engine/net/Player.h"
#include "engine/net/PoseSmoother.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/Allowance.h"
#include "online/session/NetCore.h"
#include "online/session/SizeOfThing.h"
#include "vehicles/IVehicle.h"
#include "vehicles/TrailerController.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"
#include "weapons/MyRope.h"
#include "world/BuildingComponent.h"
#include "world/LooseThing.h"

namespace game {

namespace {

// Moves a copy smoothly to the pose that the controller streams, also after a long throw.
struct CopyGlide : Component {
    PoseSmoother pose;
    CopyGlide() {
        pose.teleportDistance = INFINITY;
        pose.rounding = 0;
    }
};

PoseSmoother& GlideOf(GameObject& copy) {
    auto* glide = copy.GetComponent<CopyGlide>();
    return (glide ? *glide : copy.AddComponent<CopyGlide>()).pose;
}

}  // namespace

static bool IsDriven(const InteractableGravyObject* thing) {
    const auto* vehicle = thing->GetComponent<IVehicle>();
    return vehicle && vehicle->playerIn;
}

// Whether the device that controls the thing needs it: its player drives it, or a vehicle that pulls it.
static bool IsUnderWay(const InteractableGravyObject& thing) {
    return IsDriven(&thing) || std::ranges::any_of(thing.GetTiedObjects(), [&](const InteractableGravyObject* other) {
               return IsDriven(other) && other->IsMine() == thing.IsMine();
           });
}

// The view is kept, as this is called in every frame.
bool InteractableGravyObject::IsMine() const {
    if (!Realtime().InRoom()) return true;
    if (!view) view = Ref<NetworkView>(ViewOf(gameObject));
    return !view || view->IsMine();
}

// Returns the limb whose position is streamed: the one that is held, or else the hips of a character that lies. Null if
// the character is on its feet.
Body* InteractableGravyObject::LimbToFollow() const {
    if (!HasRagdoll() || !qelRagdoll->IsRagdolled()) return nullptr;
    return holded && holdedBone ? holdedBone.Get() : qelRagdoll->root.Get();
}

// The stream tells first whether it contains a limb, since the ragdoll of a copy may be in another state.
void InteractableGravyObject::Stream(NetworkStream& stream) {
    if (stream.IsWriting()) {
        const Body* limb = LimbToFollow();
        stream.Write(limb != nullptr);
        stream.Write(holded);
        stream.Write(GORigidbody && GORigidbody->IsKinematic());
        if (vehicleMotion) {
            vehicleMotion->SerializeState(stream);
        } else {
            GlideOf(gameObject).Stream(stream, transform);
            stream.Write(transform.LocalScale());
        }
        if (limb) {
            stream.Write(limb->Name());
            stream.Write(limb->transform.Position());
            stream.Write(limb->transform.Rotation());
            stream.Write(holded);
        }
        stream.Write(!ropes.empty() || !AllRails.empty());
        stream.Write(IsFrozen());
        stream.Write(LevitationActive);
        stream.Write(Time().RealNow() < neededUntil);
        return;
    }
    const bool withBone = stream.Read<bool>();
    const bool held = stream.Read<bool>(), still = stream.Read<bool>();
    if (!IsJustTaken()) {
        if (!combatActor) stillAtOwner = still;
        if (!combatActor || !HasRagdoll()) fallsWhenOwned = !still && !vehicleMotion;
    }
    FollowHold(held);
    if (vehicleMotion) {
        vehicleMotion->SerializeState(stream);
    } else {
        const auto position = stream.Read<Vector3>();
        const auto rotation = stream.Read<Quaternion>();
        const auto scale = stream.Read<Vector3>();
        if (!IsSizeOfThing(scale)) throw StreamMismatch("nothing has this size");
        _netPosition = position;
        _netRotation = rotation;
        _netScale = scale;
        // The copy of a new thing doesn't glide to its place, as it may have been created inside of others. Inactive
        // objects, such as the inside of a house far away, have no Update that would move them.
        const NetworkView* own = ViewOf(gameObject);
        const bool isNew = own && own->Creator() && !GetComponent<CopyGlide>();
        GlideOf(gameObject).Hear(stream, position, rotation);
        if (isNew || !gameObject.ActiveInHierarchy()) {
            const bool moves = transform.LocalPosition() != position || transform.LocalRotation() != rotation;
            transform.SetLocalPose(position, rotation);
            transform.SetLocalScale(scale);
            if (moves && buildingComponent && buildingComponent->buildingInstalled) buildingComponent->FindNeighbours();
        }
    }
    holdedBonePosition = {};
    if (withBone) {
        holdedBoneName = stream.Read<std::string>();
        holdedBonePosition = stream.Read<Vector3>();
        stream.Read<Quaternion>();  // rotation of the limb, which is not used
        FollowHold(stream.Read<bool>());
    }
    // Older versions of the game don't send these four.
    tiedAtOwner = stream.ReadOr(false);
    const bool frozen = stream.ReadOr(fixKinematic), floats = stream.ReadOr(LevitationActive);
    neededAtOwner = stream.ReadOr(IsUnderWay(*this));
    if (IsJustTaken()) return;
    fixKinematic = frozen;
    if (vehicleMotion) LevitationActive = floats;
}

// Whether this device has just taken control of the object. Then the stream of the former controller is ignored: until
// the server has answered, and for a moment after that.
bool InteractableGravyObject::IsJustTaken() const {
    return Time().RealNow() < _ignoreRemoteTransformUntil || (view && view->IsAskedFor());
}

// `held`: whether the object is held, as the controller says. While its stream is ignored the value is stored, in case
// the server leaves the control with the former controller.
void InteractableGravyObject::FollowHold(bool held) {
    if (IsJustTaken()) {
        heldByOwner = held;
        return;
    }
    const bool isLetGo = holded && !held, isTiedHere = !ropes.empty() || !AllRails.empty();
    SetHolded(held);
    // Ropes and rails hold the object only while their own device controls it. What a friend has frozen stays there.
    if (!isLetGo || !isTiedHere || tiedAtOwner || stillAtOwner) return;
    TakeOver(false);
    // The friend's device may also have taken things that stood on the object.
    for (InteractableGravyObject* tied : GetTiedObjects())
        if (!tied->holded && !tied->stillAtOwner) tied->TakeOver(false);
}

void InteractableGravyObject::FollowOwner() {
    if (IsJustTaken()) return;
    if (const auto held = std::exchange(heldByOwner, std::nullopt)) FollowHold(*held);
    // A vehicle that pulls the object by a rope has run into it, and so its driver's device controls it now. The rope
    // exists only here.
    const auto isOverstretched = [](const Ref<MyRope>& rope) { return rope && rope->IsOverstretched(); };
    if (!tiedAtOwner && std::ranges::any_of(ropes, isOverstretched) && GivesWay() &&
        std::ranges::any_of(GetTiedObjects(), IsDriven))
        return TakeOver(false);
    if (vehicleMotion) return;  // `vehicleMotion` moves the object
    // The actor may have been fighting when another device took over. Only that one knows when the fight ends.
    if (combatActor) block = false;
    // The object has landed on the controller. If this device takes over, it must not land again: it would be turned
    // upright, and stand like a wall meanwhile.
    if (!combatActor && !setRbKinematicOnCollision) waitKinematic = true;
    // Gravity would pull the copy away from the streamed pose.
    if (GORigidbody && !GORigidbody->IsKinematic()) {
        SetRbKinematic(true);
        if (!combatActor || HasRagdoll())
            fallsWhenOwned = !stillAtOwner;
        else if (!IsDead() && !combatActor->freezed && !LevitationActive)
            TryToGetUpNonHumanoid(false, true);  // from now on the controller lets the creature fall and stand up
    }
    // A character may lie on one of the two devices and be on its feet on the other. Then its object has two positions,
    // where its limbs have come to rest and where it fell, and the copy must not be moved.
    const bool risesApart =
        HasRagdoll() && !IsDead() && qelRagdoll->IsRagdolled() != (holdedBonePosition != Vector3::Zero);
    // Most objects stand still, and physics need not update them in every frame.
    constexpr float near = 1e-8f;  // square metres
    if (!risesApart &&
        ((transform.LocalPosition() - _netPosition).SqrLength() > near || transform.LocalRotation() != _netRotation ||
         (transform.LocalScale() - _netScale).SqrLength() > near)) {
        // An installed building part is placed at once, as it must not push anything on its way.
        if (buildingComponent && buildingComponent->buildingInstalled) {
            transform.SetLocalPose(_netPosition, _netRotation);
            buildingComponent->FindNeighbours();
        } else {
            GlideOf(gameObject).Step(transform, Time().RealDelta());
        }
        const float part = Math::Clamp01(20 * Time().Delta());
        transform.SetLocalScale(Vector3::Lerp(transform.LocalScale(), _netScale, part));
    }
    if (HasRagdoll()) FollowLimbs();
}

// Gives its weight back to the limb by which another player has held the copy of a character.
static void LetGoOfLimb(InteractableGravyObject& character) {
    const Ref<Body> limb = std::exchange(character.holdedBone, {});
    if (limb) limb->SetUsesGravity(!character.LevitationActive);
}

// Makes the copy of a character fall down or get up as on the controller. Usually a call on all devices does that, a
// little sooner or later than the stream; cars and fans, however, knock characters over on the controller only.
void InteractableGravyObject::FollowLimbs() {
    const bool lies = holdedBonePosition != Vector3::Zero, liesHere = qelRagdoll->IsRagdolled();
    constexpr float patience = 0.5f;  // seconds
    liesOtherwise = lies == liesHere || (IsDead() && !lies) ? 0 : liesOtherwise + Time().Delta();
    if (liesOtherwise > patience) {
        liesOtherwise = 0;
        constexpr float lost = 3;  // metres: the copy has fallen off something, and may never come to rest
        const Body* hips = qelRagdoll->root.Get();
        if (lies)
            qelRagdoll->RagdollIn();  // frozen characters fall over, too
        else if (hips && Vector3::Distance(hips->transform.Position(), transform.Position()) > lost)
            qelRagdoll->GetUp();
        else
            qelRagdoll->RagdollOut();
    }
    if (!(lies && liesHere && holded)) LetGoOfLimb(*this);
    if (!lies || !liesHere) return;
    const auto& bones = qelRagdoll->rigidBodies;
    const auto bone = std::ranges::find_if(bones, [&](auto& each) { return each && each->Name() == holdedBoneName; });
    if (bone == bones.end()) return;
    const Vector3 way = holdedBonePosition - (*bone)->Position();
    if (holded) {
        holdedBone = *bone;
        holdedBone->SetUsesGravity(false);
    } else if (constexpr float astray = 0.3f; way.Length() < astray) {
        return;  // the limb is near enough to its place
    }
    constexpr float gain = 10, fastest = 150;  // speed for each metre of distance; highest speed in metres a second
    (*bone)->SetVelocity(Vector3::ClampLength(way * gain, fastest));
}

void InteractableGravyObject::ApplyOwnershipTransferSnapshotState(float guardDuration) {
    _netPosition = transform.LocalPosition();
    _netRotation = transform.LocalRotation();
    _netScale = transform.LocalScale();
    _ignoreRemoteTransformUntil = Time().RealNow() + guardDuration;
}

// Lets the object fall on from where another device has moved it. Creatures stand up again when they have landed.
void InteractableGravyObject::GoOnFalling() {
    if (!std::exchange(fallsWhenOwned, false)) return;
    if (!combatActor || HasRagdoll())
        SetRbKinematic(false);
    else if (!IsDead() && !combatActor->Flies() && !LevitationActive)
        Throw();
}

void InteractableGravyObject::TakeOver(bool inHand) {
    const auto* vehicle = GetComponentInChildren<IVehicle>();
    // The server would take a vehicle away from its driver if this device is the host.
    if (IsMine() || (vehicle && vehicle->playerIn)) return;
    // A tool that holds the object decides by itself whether it falls.
    if (inHand) fallsWhenOwned = false;
    GoOnFalling();
    // The object falls out of another player's beam.
    LetGoOfLimb(*this);
    if (holded) inHand ? SetHolded(false) : Throw();
    TransferOwnership(Realtime().Me());
    ApplyOwnershipTransferSnapshotState();
}

// Only this device knows how hard the actor was struck; the other one would let it stand where it was.
void InteractableGravyObject::TakeStruckActor() {
    // The device that runs a match controls its actors.
    const bool isOfMatch = combatActor->IsInTeam() || ModeRules::Current().FightsBosses();
    if (!isOfMatch && !holded && !IsNeededAtOwner()) TakeOver(false);
}

// Whether the object moves in a way that can hit others: somebody on this device holds or drives it, or it flies or
// rolls.
bool InteractableGravyObject::PushesOthers() const {
    if (holded || (vehicleMotion && IsUnderWay(*this))) return true;
    if (combatActor || !rb || rb->IsKinematic() || rb->IsSleeping()) return false;
    // Furniture that falls over turns faster than its middle moves. In a heap every object is in the way of all others.
    const float turns = vehicleMotion ? 0 : rb->AngularVelocity().Length();
    if (rb->Velocity().Length() + turns > 1) return !rb->IsInHeap();
    const auto* loose = GetComponent<LooseThing>();
    return loose && loose->IsPushed();
}

static std::optional<Bounds> BoundsOf(const InteractableGravyObject& thing) {
    std::optional<Bounds> all;
    for (const Collider* part : thing.GetComponentsInChildren<Collider>()) {
        if (part->IsTrigger()) continue;
        Bounds bounds = part->GetBounds();
        if (all) bounds.Encapsulate(*all);
        all = bounds;
    }
    return all;
}

// Whether a vehicle that is driven on the controller carries, pulls or pushes the object, or a rope or rail holds it in
// the air. Ropes and rails do so only there: if this device took the object over, it would fall. What was thrown under
// the object doesn't carry it.
bool InteractableGravyObject::IsNeededAtOwner() const {
    const auto bounds = tiedAtOwner ? BoundsOf(*this) : std::nullopt;
    if (neededAtOwner || !bounds) return neededAtOwner;
    // A vehicle's wheels have no colliders, so the ground lies anywhere between its lowest collider and its own place.
    const float lowest = bounds->Min().y, foot = std::min(lowest, transform.Position().y);
    const Vector3 under = bounds->center.WithY((lowest + foot) / 2),
                  size = (bounds->extents * 0.8f).WithY((lowest - foot) / 2 + 0.1f);
    return std::ranges::none_of(Physics().OverlapBox(under, size, {}, QueryLayers, Triggers::Ignore),
                                [this](const Collider* other) {
                                    const auto* carrier = other->GetComponentInParent<InteractableGravyObject>(true);
                                    return !other->transform.IsChildOf(transform) && !(carrier && carrier->slung);
                                });
}

// Whether a touch is enough to take the object from the device that controls it: nobody needs it there.
bool InteractableGravyObject::GivesWay() const {
    // Two players who push the object from two sides would take it from each other in every frame.
    constexpr double pause = 1;  // seconds
    if (IsMine() || IsJustTaken() || holded || Time().RealNow() < _ignoreRemoteTransformUntil + pause) return false;
    if (combatActor && (combatActor->isActive || combatActor->posses)) return false;  // fights, or is a player's body
    // The trailer of a parked car would come off it.
    const auto* trailer = GetComponent<Trundor::TrailerController>();
    if (trailer && trailer->IsPulledElsewhere()) return false;
    return !stillAtOwner && !IsNeededAtOwner();
}

// Returns what the thing is about to hit, and what lies on it.
static std::vector<Collider*> FindWhatIsInTheWay(const InteractableGravyObject& thing) {
    if (!thing.rb) return {};
    // The box of a vehicle is turned as the vehicle is. Otherwise it would also meet the load of one that drives
    // beside.
    const auto* vehicle = thing.GetComponent<Trundor::VehicleController>();
    const Quaternion turn = vehicle ? thing.transform.Rotation() : Quaternion::Identity;
    std::optional<Bounds> way;
    if (vehicle)
        way = {turn.Inverse() * thing.transform.TransformPoint(vehicle->Bounds.center), vehicle->Bounds.extents};
    else
        way = BoundsOf(thing);
    if (!way) return {};
    // Until the server has answered, what this device takes may still stand like a wall.
    const float answer = float(std::min(Realtime().RoundTripTime(), 500)) / 1000, ahead = 0.15f + answer;  // seconds
    way->Encapsulate({way->center + turn.Inverse() * thing.rb->Velocity() * ahead, way->extents});
    return Physics().OverlapBox(turn * way->center, way->extents + Vector3::One * 0.1f, turn, Layer::Bodies,
                                Triggers::Ignore);
}

// Takes control of the objects that this one is about to hit, and of those that lie on it, also of what friends have
// placed. While another device controls them, they stand like walls. Vehicles that are driven and thrown objects also
// take what is in the way of the objects that they push.
void InteractableGravyObject::TakeWhatIsInTheWay() const {
    if (!PushesOthers()) return;
    // Where each player keeps to his own things, vehicles take only what they touch.
    const bool apart = ModeRules::Current().KeepsThingsApart(), isUnderWay = IsUnderWay(*this);
    const bool takesAll = (slung && !apart) || vehicleMotion;
    // Others, such as furniture that falls over, take only a few. In a wall that friends have built together all
    // objects would take each other when it falls, and the room refuses that.
    static Static<Allowance> few{2.0, 6.0};
    // Objects that push others. The room doesn't let a guest take hundreds at once, and in a scrapyard many cars roll.
    const size_t most = !apart && (slung || isUnderWay) ? 30 : 1;
    std::vector<const InteractableGravyObject*> pushing{this};
    for (size_t i = 0; i < std::min(pushing.size(), most); ++i)
        for (const Collider* met : FindWhatIsInTheWay(*pushing[i])) {
            RunInto(met->gameObject);
            auto* thing = takesAll || !apart ? met->GetComponentInParent<InteractableGravyObject>(true) : nullptr;
            if (!thing) continue;
            // The driver keeps what the vehicle carries, pulls or pushes, also when that hops for a moment.
            if (isUnderWay) thing->neededUntil = Time().RealNow() + 0.5;
            if (thing->GivesWay() && (takesAll || few->Take(0))) thing->TakeOver(false);
            const Body* body = thing->rb.Get();
            const bool isLoose = body && !body->IsKinematic() && !body->IsSleeping() && !body->IsInHeap();
            if (isLoose && !std::ranges::count(pushing, thing)) pushing.push_back(thing);
        }
}

// Removes the object from those that the player on this device has spawned.
void InteractableGravyObject::LeaveSpawned() {
    auto* session = TarnwickOnline::NetCore::Instance();
    if (!session) return;
    auto& spawned = GetComponent<IVehicle>() ? session->SpawnedVehicles
                    : combatActor            ? session->SpawnedActors
                                             : session->SpawnedProps;
    std::erase_if(spawned, [this](const Ref<InteractableGravyObject>& each) { return each == this; });
}

void InteractableGravyObject::TransferOwnership(Player& player) {
    if (NetworkView* view = ViewOf(gameObject)) view->PassTo(player);
}

}  // namespace game
