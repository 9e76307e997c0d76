#include "catalogue/InteractableGravyObject.h"

#include <algorithm>
#include <utility>

#include "catalogue/ragdoll/QelRagdoll.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/NetworkView.h"
#include "engine/net/Player.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"
#include "online/session/SizeOfThing.h"
#include "vehicles/IVehicle.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"

namespace game {

bool InteractableGravyObject::IsMine() const {
    const NetworkView* view = ViewOf(gameObject);
    return !view || view->IsMine();
}

// The owner tells whether the bone follows: the ragdoll of a copy may be in another state than his.
void InteractableGravyObject::Stream(NetworkStream& stream) {
    if (stream.IsWriting()) {
        const bool withBone = HasRagdoll() && holded && qelRagdoll->State() == RagdollState::Ragdolled && holdedBone;
        stream.Write(withBone);
        stream.Write(holded);
        if (vehicleMotion) {
            vehicleMotion->SerializeState(stream);
        } else {
            stream.Write(transform.LocalPosition());
            stream.Write(transform.LocalRotation());
            stream.Write(transform.LocalScale());
        }
        if (!withBone) return;
        stream.Write(holdedBone->Name());
        stream.Write(holdedBone->transform.Position());
        stream.Write(holdedBone->transform.Rotation());
        stream.Write(holded);
        return;
    }
    const bool withBone = stream.Read<bool>();
    FollowHold(stream.Read<bool>());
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
    }
    holdedBonePosition = {};
    if (!withBone) return;
    holdedBoneName = stream.Read<std::string>();
    holdedBonePosition = stream.Read<Vector3>();
    stream.Read<Quaternion>();  // how the bone is turned; nobody follows that
    FollowHold(stream.Read<bool>());
}

// Whoever has just taken it holds it, though the owner before him still says otherwise. Should it remain the other's,
// his word counts after all.
void InteractableGravyObject::FollowHold(bool held) {
    if (Time().RealNow() < _ignoreRemoteTransformUntil)
        heldByOwner = held;
    else
        SetHolded(held);
}

void InteractableGravyObject::FollowOwner() {
    if (Time().RealNow() < _ignoreRemoteTransformUntil) return;
    if (const auto held = std::exchange(heldByOwner, std::nullopt)) SetHolded(*held);
    if (vehicleMotion) return;  // that places it
    // Its own weight would pull the copy away from the pose that it is told.
    if (GORigidbody && !GORigidbody->IsKinematic()) {
        SetRbKinematic(true);
        fallsWhenOwned = true;
    }
    const float part = Math::Clamp01(20 * Time().Delta());
    transform.SetLocalPosition(Vector3::Lerp(transform.LocalPosition(), _netPosition, part));
    transform.SetLocalRotation(Quaternion::Slerp(transform.LocalRotation(), _netRotation, part));
    transform.SetLocalScale(Vector3::Lerp(transform.LocalScale(), _netScale, part));
    const bool dragged = HasRagdoll() && holded && qelRagdoll->State() == RagdollState::Ragdolled;
    if (!dragged || holdedBonePosition == Vector3::Zero) {
        holdedBonePosition = {};
        if (holdedBone) holdedBone->SetUsesGravity(!LevitationActive);
        holdedBone = {};
        return;
    }
    const auto& bones = qelRagdoll->rigidBodies;
    const auto bone = std::ranges::find_if(bones, [&](auto& each) { return each && each->Name() == holdedBoneName; });
    if (bone == bones.end()) return;
    holdedBone = *bone;
    holdedBone->SetUsesGravity(false);
    constexpr float gain = 10;  // a second
    holdedBone->SetVelocity((holdedBonePosition - holdedBone->Position()) * gain);
}

void InteractableGravyObject::ApplyOwnershipTransferSnapshotState(float guardDuration) {
    _netPosition = transform.LocalPosition();
    _netRotation = transform.LocalRotation();
    _netScale = transform.LocalScale();
    _ignoreRemoteTransformUntil = Time().RealNow() + guardDuration;
}

void InteractableGravyObject::TakeOver() {
    if (IsMine()) return;
    constexpr float guard = 0.35f;  // seconds
    fallsWhenOwned = false;         // the hand decides
    TransferOwnership(Realtime().Me());
    ApplyOwnershipTransferSnapshotState(guard);
}

// It no longer counts among what the player has spawned.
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
