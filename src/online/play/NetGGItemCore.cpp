#include "online/play/NetGGItemCore.h"

#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collision.h"

namespace game::TarnwickOnline {

void NetGGItemCore::Wake() {
    MyRigidbody = GetComponent<Body>();
    VehicleCore = Ref<IVehicle>(GetComponent<IVehicle>());
    if (MyRigidbody) latest.pose = {MyRigidbody->Position(), MyRigidbody->Rotation()};
}

// --- In the gravity gun ---

void NetGGItemCore::Grab() {
    IsUsing = true;
    if (!MyRigidbody) return;
    MyRigidbody->SetUsesGravity(false);
    MyRigidbody->SetKinematic(false);
    MyRigidbody->SetFrozenAxes(MyRigidbody->FrozenAxes() & ~Freeze::Rotation);
}

void NetGGItemCore::Throw() {
    IsUsing = false;
    if (!MyRigidbody) return;
    MyRigidbody->SetUsesGravity(true);
    MyRigidbody->ResetCenterOfMass();
}

void NetGGItemCore::Freeze() {
    if (!MyRigidbody) return;
    MyRigidbody->SetVelocity({});
    MyRigidbody->SetAngularVelocity({});
    MyRigidbody->SetKinematic(true);
    MyRigidbody->SetFrozenAxes(MyRigidbody->FrozenAxes() | engine::Freeze::Rotation);
}

// --- On other devices ---

void NetGGItemCore::Stream(NetworkStream& stream) {
    if (!MyRigidbody) return;
    bool held = IsUsing;
    Sample sample{{MyRigidbody->Position(), MyRigidbody->Rotation()}, Realtime().ServerTime()};
    stream.Sync(held);
    stream.Sync(sample.pose.position);
    stream.Sync(sample.pose.rotation);
    stream.Sync(sample.time);
    if (stream.IsWriting()) return;
    if (held != IsUsing) held ? Grab() : Throw();
    latest = sample;
    bufferIndex = (bufferIndex + 1) % int(buffer.size());
    buffer[size_t(bufferIndex)] = sample;
}

void NetGGItemCore::Update() {
    if (!MyRigidbody || VehicleCore || MovesHere(gameObject) || bufferIndex == 0) return;
    constexpr double delay = 0.1;  // seconds
    const double now = Realtime().ServerTime() - delay;
    for (int i = 0; i + 1 < bufferIndex; ++i) {
        const Sample &from = buffer[size_t(i)], &to = buffer[size_t(i) + 1];
        if (from.time > now || now >= to.time) continue;
        const float part = Math::Clamp01(float((now - from.time) / (to.time - from.time)));
        MyRigidbody->transform.SetPose(Vector3::Lerp(from.pose.position, to.pose.position, part),
                                       Quaternion::Slerp(from.pose.rotation, to.pose.rotation, part));
        return;
    }
    const float part = Math::Clamp01(5 * Time().Delta());
    MyRigidbody->transform.SetPose(Vector3::Lerp(MyRigidbody->Position(), latest.pose.position, part),
                                   Quaternion::Slerp(MyRigidbody->Rotation(), latest.pose.rotation, part));
}

// --- Parts that freeze once they lie still ---

void GGItem_Construction::Wake() {
    _meshCollider = GetComponentInChildren<MeshCollider>();
    NetGGItemCore::Wake();
}

void GGItem_Construction::Grab() {
    if (_meshCollider) _meshCollider->SetConvex(true);
    NetGGItemCore::Grab();
    StopAllRoutines();
    _waitingForFreeze = false;
}

void GGItem_Construction::Freeze() {
    NetGGItemCore::Freeze();
    if (_meshCollider) _meshCollider->SetConvex(false);
    _waitingForFreeze = false;
}

void GGItem_Construction::OnCollisionStay(const Collision& collision) {
    const int layer = collision.Object().Layer();
    if (IsUsing || _waitingForFreeze || !MyRigidbody || MyRigidbody->IsKinematic() || collision.contacts.empty() ||
        MyRigidbody->Velocity().Length() >= 0.1f || layer == Layer::Character || layer == Layer::Enemy ||
        collision.contacts.front().normal.y <= 0.6f)
        return;
    _waitingForFreeze = true;
    StartRoutine(FreezeOnceStill());
}

Routine GGItem_Construction::FreezeOnceStill() {
    while (MyRigidbody && MyRigidbody->AngularVelocity().Length() > 0.01f) co_await NextFrame();
    Freeze();
}

}  // namespace game::TarnwickOnline
