#include "catalogue/InteractableGravyObject.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/NetworkView.h"
#include "engine/net/Player.h"
#include "engine/net/PoseSmoother.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/Authority.h"
#include "online/session/NetCore.h"
#include "online/session/SizeOfThing.h"
#include "vehicles/IVehicle.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"
#include "world/BuildingComponent.h"
#include "world/LooseThing.h"

namespace game {

namespace {

// Moves the copy of a thing smoothly after the one on its owner's device, also when he throws it far.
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

// Asked in every frame.
bool InteractableGravyObject::IsMine() const {
    if (!Realtime().InRoom()) return true;
    if (!view) view = Ref<NetworkView>(ViewOf(gameObject));
    return !view || view->IsMine();
}

// The limb whose position is streamed: the one that is held, or else the hips of a character that lies. Null: it is on
// its feet.
Body* InteractableGravyObject::LimbToFollow() const {
    if (!HasRagdoll() || !qelRagdoll->IsRagdolled()) return nullptr;
    return holded && holdedBone ? holdedBone.Get() : qelRagdoll->root.Get();
}

// The stream begins with whether it contains a limb, since the ragdoll of a copy may be in another state.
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
        if (!limb) return;
        stream.Write(limb->Name());
        stream.Write(limb->transform.Position());
        stream.Write(limb->transform.Rotation());
        stream.Write(holded);
        return;
    }
    const bool withBone = stream.Read<bool>();
    FollowHold(stream.Read<bool>());
    const bool still = stream.Read<bool>();
    if (!combatActor && !vehicleMotion && !IsJustTaken()) {
        stillAtOwner = still;
        fallsWhenOwned = !still;
    }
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
        GlideOf(gameObject).Hear(stream, position, rotation);
        // Objects that are switched off, such as the inside of a house far away, have no Update that would move them.
        if (!gameObject.ActiveInHierarchy()) {
            transform.SetLocalPose(position, rotation);
            transform.SetLocalScale(scale);
        }
    }
    holdedBonePosition = {};
    if (!withBone) return;
    holdedBoneName = stream.Read<std::string>();
    holdedBonePosition = stream.Read<Vector3>();
    stream.Read<Quaternion>();  // how the bone is turned; nobody follows that
    FollowHold(stream.Read<bool>());
}

// Whether this device has just taken the object over. Then what its former owner streams is ignored: until the server
// has answered, and for a moment after that.
bool InteractableGravyObject::IsJustTaken() const {
    return Time().RealNow() < _ignoreRemoteTransformUntil || (view && view->IsAskedFor());
}

// `held`: whether the owner's device says that somebody holds the object. While that is ignored it is remembered, in
// case the server leaves the object to its former owner.
void InteractableGravyObject::FollowHold(bool held) {
    if (IsJustTaken())
        heldByOwner = held;
    else
        SetHolded(held);
}

void InteractableGravyObject::FollowOwner() {
    if (IsJustTaken()) return;
    if (const auto held = std::exchange(heldByOwner, std::nullopt)) SetHolded(*held);
    if (vehicleMotion) return;  // that places it
    // Its own weight would pull the copy away from the pose that it is told.
    if (GORigidbody && !GORigidbody->IsKinematic()) {
        SetRbKinematic(true);
        fallsWhenOwned = !stillAtOwner;
    }
    // While a character lies on one of the two devices and is on its feet on the other, its object is in two places:
    // where its limbs have come to lie, and where it fell. The copy must not be moved then.
    const bool risesApart =
        HasRagdoll() && !IsDead() && qelRagdoll->IsRagdolled() != (holdedBonePosition != Vector3::Zero);
    // Most things stand still, and the physics need not hear of them in every frame.
    constexpr float near = 1e-8f;  // square metres
    if (!risesApart &&
        ((transform.LocalPosition() - _netPosition).SqrLength() > near || transform.LocalRotation() != _netRotation ||
         (transform.LocalScale() - _netScale).SqrLength() > near)) {
        // A part that stands pushes nothing on its way there.
        if (buildingComponent && buildingComponent->buildingInstalled)
            transform.SetLocalPose(_netPosition, _netRotation);
        else
            GlideOf(gameObject).Step(transform, Time().RealDelta());
        const float part = Math::Clamp01(20 * Time().Delta());
        transform.SetLocalScale(Vector3::Lerp(transform.LocalScale(), _netScale, part));
    }
    if (HasRagdoll()) FollowLimbs();
}

// Makes the copy of a character fall down or get up as it did on its owner's device. Mostly a call on all devices does
// that, a little sooner or later than the stream; cars and fans, however, knock it over on the owner's device only.
void InteractableGravyObject::FollowLimbs() {
    const bool lies = holdedBonePosition != Vector3::Zero, liesHere = qelRagdoll->IsRagdolled();
    constexpr float patience = 0.5f;  // seconds
    liesOtherwise = lies == liesHere || (IsDead() && !lies) ? 0 : liesOtherwise + Time().Delta();
    if (liesOtherwise > patience) {
        liesOtherwise = 0;
        constexpr float lost = 3;  // metres: he fell off where his owner's copy did not, and may never come to rest
        const Body* hips = qelRagdoll->root.Get();
        if (lies)
            qelRagdoll->RagdollIn();  // in the ice, too
        else if (hips && Vector3::Distance(hips->transform.Position(), transform.Position()) > lost)
            qelRagdoll->GetUp();
        else
            qelRagdoll->RagdollOut();
    }
    if (holdedBone && !(lies && liesHere && holded)) {
        holdedBone->SetUsesGravity(!LevitationActive);
        holdedBone = {};
    }
    if (!lies || !liesHere) return;
    const auto& bones = qelRagdoll->rigidBodies;
    const auto bone = std::ranges::find_if(bones, [&](auto& each) { return each && each->Name() == holdedBoneName; });
    if (bone == bones.end()) return;
    const Vector3 way = holdedBonePosition - (*bone)->Position();
    if (holded) {
        holdedBone = *bone;
        holdedBone->SetUsesGravity(false);
    } else if (constexpr float astray = 0.3f; way.Length() < astray) {
        return;  // he lies by himself
    }
    constexpr float gain = 10, fastest = 150;  // a second, metres a second
    (*bone)->SetVelocity(Vector3::ClampLength(way * gain, fastest));
}

void InteractableGravyObject::ApplyOwnershipTransferSnapshotState(float guardDuration) {
    _netPosition = transform.LocalPosition();
    _netRotation = transform.LocalRotation();
    _netScale = transform.LocalScale();
    _ignoreRemoteTransformUntil = Time().RealNow() + guardDuration;
}

void InteractableGravyObject::TakeOver(bool inHand) {
    const auto* vehicle = GetComponent<IVehicle>();
    if (IsMine() || (vehicle && vehicle->playerIn)) return;  // the server would take it from its driver for a host
    if (std::exchange(fallsWhenOwned, false) && !inHand) SetRbKinematic(false);  // the hand decides for itself
    TransferOwnership(Realtime().Me());
    ApplyOwnershipTransferSnapshotState();
}

// Whether it moves so that it can hit other things: somebody on this device holds or drives it, or it flies or rolls.
bool InteractableGravyObject::PushesOthers() const {
    if (holded) return true;
    if (combatActor || !rb || rb->IsKinematic() || rb->IsSleeping()) return false;
    if (rb->Velocity().SqrLength() > 1) return !rb->IsInHeap();  // there each is in the way of all
    const auto* vehicle = GetComponent<IVehicle>();
    const auto* loose = GetComponent<LooseThing>();
    return (vehicle && vehicle->playerIn) || (loose && loose->IsPushed());
}

// Takes over the things that it is about to hit. Until then another device simulates them, and they stand like walls.
void InteractableGravyObject::TakeWhatIsInTheWay() const {
    if (!PushesOthers()) return;
    constexpr float ahead = 0.15f;  // seconds
    std::optional<Bounds> way;
    for (const Collider* part : GetComponentsInChildren<Collider>()) {
        if (part->IsTrigger()) continue;
        Bounds bounds = part->GetBounds();
        if (way) bounds.Encapsulate(*way);
        way = bounds;
    }
    if (!way || !rb) return;
    way->Encapsulate({way->center + rb->Velocity() * ahead, way->extents});
    for (const Collider* met : Physics().OverlapBox(way->center, way->extents + Vector3::One * 0.1f, {},
                                                    Layer::Mask(Layer::GravyGunObject), Triggers::Ignore))
        RunInto(met->gameObject);
}

// It no longer counts as spawned by the player on this device.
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
