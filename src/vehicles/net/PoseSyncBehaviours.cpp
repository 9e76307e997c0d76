#include "vehicles/net/PoseSyncBehaviours.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/MeshRenderer.h"

namespace game {

// Part of the remaining way that a copy glides in this step.
static float GlidePart() { return Math::Clamp01(Time().Delta() * 14); }

void TransformSyncBehaviour::SyncInternal(bool isMine) {
    if (isMine || !heard) return;
    transform.SetPose(Vector3::Lerp(transform.Position(), position, GlidePart()),
                      Quaternion::Slerp(transform.Rotation(), rotation, GlidePart()));
}

void TransformSyncBehaviour::Stream(NetworkStream& stream) {
    if (stream.IsWriting()) {
        position = transform.Position();
        rotation = transform.Rotation();
    }
    stream.Sync(position);
    stream.Sync(rotation);
    heard = true;
}

void RotationSyncBehaviour::SyncInternal(bool isMine) {
    if (!isMine && heard) transform.SetRotation(Quaternion::Slerp(transform.Rotation(), rotation, GlidePart()));
}

void RotationSyncBehaviour::Stream(NetworkStream& stream) {
    if (stream.IsWriting()) rotation = transform.Rotation();
    stream.Sync(rotation);
    heard = true;
}

void WheelSyncBehaviour::Wake() {
    if (transform.ChildCount()) vehicleTransform = *transform.Children().front();
    wheelCollider = Ref<engine::Wheel>(GetComponent<engine::Wheel>());
    const Transform* root = &transform;
    while (root->Parent()) root = root->Parent();
    if (!root->ChildCount()) return;
    for (MeshRenderer* part : root->Children().front()->gameObject.GetComponentsInChildren<MeshRenderer>(true))
        looks.emplace_back(part);
}

void WheelSyncBehaviour::SyncInternal(bool isMine) {
    if (wheelCollider) wheelCollider->SetEnabled(isMine);
    if (!vehicleTransform) return;
    if (isMine) {
        if (wheelCollider && std::ranges::any_of(looks, [](const auto& part) { return part && part->IsVisible(); })) {
            const Pose pose = wheelCollider->GetPose();
            vehicleTransform->SetPose(pose.position, pose.rotation);
        }
        return;
    }
    if (!heard) return;
    vehicleTransform->SetRotation(Quaternion::Slerp(vehicleTransform->Rotation(), rotation, GlidePart()));
    const Vector3 place = vehicleTransform->LocalPosition();
    vehicleTransform->SetLocalPosition(place.WithY(Math::Lerp(place.y, height, GlidePart())));
}

void WheelSyncBehaviour::Stream(NetworkStream& stream) {
    if (stream.IsWriting() && vehicleTransform) {
        rotation = vehicleTransform->Rotation();
        height = vehicleTransform->LocalPosition().y;
    }
    stream.Sync(rotation);
    stream.Sync(height);
    heard = true;
}

}  // namespace game
