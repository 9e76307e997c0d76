#include "vehicles/VehicleRemoteTransformInterpolator.h"

#include <algorithm>
#include <cmath>

#include "catalogue/InteractableGravyObject.h"
#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/SizeOfThing.h"
#include "vehicles/IVehicle.h"
#include "vehicles/kit/Car.h"
#include "vehicles/kit/Wheel.h"

namespace game {

namespace {

constexpr size_t SnapshotBufferSize = 24;
constexpr float TeleportDistance = 8;                   // metres
constexpr double MaxExtrapolationTime = 0.2;            // seconds
constexpr double LongestGap = 0.5;                      // seconds between two snapshots of a moving vehicle
constexpr float MaxSpeed = 400;                         // metres a second, whatever speed a changed game claims
constexpr double RealtimeSnapshotInterval = 0.05;       // seconds
constexpr double RealtimeSnapshotFallbackWindow = 0.3;  // seconds for which the slower stream is not needed
constexpr double SameTime = 0.0001;                     // seconds
constexpr float MinRealtimeSpeedSqr = 0.01f;            // slower vehicles send no snapshots
constexpr float PoseSmooth = 14, MotionSmooth = 10;     // a second
constexpr float MaxRemoteSmoothingDeltaTime = 0.1f;     // seconds

Quaternion Turned(Quaternion rotation, Vector3 angularVelocity, float seconds) {
    return Quaternion::Euler(angularVelocity * (RadiansToDegrees * seconds)) * rotation;
}

}  // namespace

void VehicleRemoteTransformInterpolator::Wake() {
    _rigidbody = Ref<Body>(GetComponent<Body>());
    _realtimeView = Ref<NetworkView>(ViewOf(gameObject));
    if (_rigidbody) {
        _defaultUseGravity = _rigidbody->UsesGravity();
        _defaultInterpolation = _rigidbody->IsInterpolated();
    }
    _lastOwnershipState = _realtimeView && _realtimeView->IsMine();
    _nextRealtimeSnapshotTime = Time().RealNow();
    RefreshOwnershipState();
    _remoteSnapshots.clear();  // a new copy jumps to its place, as it may have been created inside of others
    // Only the vehicle's controller may move it.
    Realtime().Receive(VehicleSnapshotEventCode, Caller::Owner, *this, &VehicleRemoteTransformInterpolator::OnSnapshot);
}

bool VehicleRemoteTransformInterpolator::ShouldProcess() const {
    return _realtimeView && _rigidbody && Realtime().InRoom();
}

// --- Who moves it ---

void VehicleRemoteTransformInterpolator::RefreshOwnershipState() {
    if (!ShouldProcess()) return;
    _lastOwnershipState = _realtimeView->IsMine();
    SwitchOwnership();
}

void VehicleRemoteTransformInterpolator::SwitchOwnership() {
    _nextRealtimeSnapshotTime = Time().RealNow();
    _remoteSnapshots.clear();
    if (!_lastOwnershipState) {
        _remoteSnapshots = {CurrentSnapshot()};
        _delay = {};
        _ownerHasSpoken = false;
        _remoteVisual = _remoteSnapshots.front();
        _remoteVisualInitialized = true;
        _remoteLastVisualUpdateTime = Time().RealNow();
        return BecomeProxy();
    }
    // The body goes on from where the copy was, at the same speed.
    const bool wasCopy = _remoteVisualInitialized && _rigidbody->IsKinematic();
    ObeyTools();
    _rigidbody->SetInterpolated(_defaultInterpolation);
    if (wasCopy) {
        _rigidbody->SetVelocity(_remoteVisual.Velocity);
        _rigidbody->SetAngularVelocity(_remoteVisual.AngularVelocity);
    }
    _remoteVisual = {};
    _remoteVisualInitialized = false;
    _remoteLastVisualUpdateTime = 0;
    _lastRealtimeSnapshotReceivedLocalTime = -1e9;
}

void VehicleRemoteTransformInterpolator::ObeyTools() {
    const auto* vehicle = GetComponentInChildren<IVehicle>(true);  // the seat of a tornado is a part of it
    auto* thing = GetComponent<InteractableGravyObject>();
    if (thing && vehicle && vehicle->playerIn) thing->fixKinematic = thing->LevitationActive = false;
    _rigidbody->SetKinematic(thing && thing->fixKinematic);
    _rigidbody->SetUsesGravity(_defaultUseGravity && !(thing && thing->LevitationActive));
}

void VehicleRemoteTransformInterpolator::BecomeProxy() {
    if (!_rigidbody->IsKinematic()) {
        _rigidbody->SetVelocity({});
        _rigidbody->SetAngularVelocity({});
        _rigidbody->SetKinematic(true);
    }
    _rigidbody->SetUsesGravity(false);
    _rigidbody->SetInterpolated(false);
}

void VehicleRemoteTransformInterpolator::LateUpdate() {
    if (!ShouldProcess()) return;
    if (_realtimeView->IsMine() != _lastOwnershipState) RefreshOwnershipState();
    if (_lastOwnershipState) return BroadcastRealtimeSnapshotIfNeeded();
    if (_remoteSnapshots.empty()) RefreshOwnershipState();  // the copy waits where it was created
    BecomeProxy();
    FollowRemote();
}

// --- Telling ---

// Uses the place where the vehicle is shown, which moves evenly from frame to frame; its body moves only in physics
// steps.
VehicleRemoteTransformInterpolator::Snapshot VehicleRemoteTransformInterpolator::CurrentSnapshot() const {
    return {transform.Position(),   transform.Rotation(),          transform.LocalScale(),
            _rigidbody->Velocity(), _rigidbody->AngularVelocity(), Realtime().ServerTime()};
}

void VehicleRemoteTransformInterpolator::BroadcastRealtimeSnapshotIfNeeded() {
    const double now = Time().RealNow();
    if (now < _nextRealtimeSnapshotTime) return;
    const Snapshot state = CurrentSnapshot();
    if (state.Velocity.SqrLength() <= MinRealtimeSpeedSqr && state.AngularVelocity.SqrLength() <= MinRealtimeSpeedSqr)
        return;
    // When a heap of vehicles falls apart, the slower stream is enough for those without a driver.
    const auto* vehicle = GetComponent<IVehicle>();
    if (!(vehicle && vehicle->playerIn) && !Realtime().MaySayMore()) return;
    _nextRealtimeSnapshotTime = now + RealtimeSnapshotInterval;
    Realtime().RaiseEvent(VehicleSnapshotEventCode,
                          ValueList{int32_t(_realtimeView->Id()), state.ServerTime, state.Position, state.Rotation,
                                    state.Scale, state.Velocity, state.AngularVelocity},
                          Target::Others, false);
}

// The slower stream of poses, and the only one for a vehicle that stands.
void VehicleRemoteTransformInterpolator::SerializeState(NetworkStream& stream) {
    if (stream.IsWriting()) {
        const Snapshot state = _rigidbody ? CurrentSnapshot() : Snapshot();
        stream.Write(state.Position);
        stream.Write(state.Rotation);
        stream.Write(state.Scale);
        stream.Write(state.Velocity);
        stream.Write(state.AngularVelocity);
        return;
    }
    Snapshot heard;
    heard.Position = stream.Read<Vector3>();
    heard.Rotation = stream.Read<Quaternion>();
    heard.Scale = stream.Read<Vector3>();
    heard.Velocity = stream.Read<Vector3>();
    heard.AngularVelocity = stream.Read<Vector3>();
    heard.ServerTime = stream.SentTime();
    if (!ShouldProcess() || _realtimeView->IsMine()) return;
    const bool eventsFlow = Time().RealNow() - _lastRealtimeSnapshotReceivedLocalTime < RealtimeSnapshotFallbackWindow;
    if (eventsFlow && !_remoteSnapshots.empty() && heard.ServerTime <= _remoteSnapshots.front().ServerTime + SameTime)
        return;
    ApplyRemoteSnapshot(heard);
}

// --- Hearing ---

// The number of the event is not enough: other parts of the game use it for events with other contents.
void VehicleRemoteTransformInterpolator::OnSnapshot(const RoomEvent& event) {
    if (!ShouldProcess() || _realtimeView->IsMine()) return;
    const auto* values = event.data.If<ValueList>();
    if (!values || values->size() < 7) return;
    const int32_t* view = (*values)[0].If<int32_t>();
    if (!view || *view != _realtimeView->Id()) return;
    const auto time = (*values)[1].Is<double>() ? (*values)[1].To<double>() : std::nullopt;
    const auto position = (*values)[2].To<Vector3>(), scale = (*values)[4].To<Vector3>(),
               velocity = (*values)[5].To<Vector3>(), angular = (*values)[6].To<Vector3>();
    const auto rotation = (*values)[3].To<Quaternion>();
    if (!time || !position || !rotation || !scale || !velocity || !angular) return;
    _lastRealtimeSnapshotReceivedLocalTime = Time().RealNow();
    ApplyRemoteSnapshot({*position, *rotation, *scale, *velocity, *angular, *time});
}

void VehicleRemoteTransformInterpolator::ApplyRemoteSnapshot(const Snapshot& snapshot) {
    if (!IsSizeOfThing(snapshot.Scale)) return;
    const bool first = _remoteSnapshots.empty();
    // The place where the vehicle was created no longer counts, even if it is newer than this snapshot: on a device
    // that has just joined, the snapshot may have waited until the vehicle was built.
    if (!std::exchange(_ownerHasSpoken, true)) _remoteSnapshots.clear();
    // No snapshots come while the vehicle stands, so after one that stood it has only just begun to move.
    if (const Snapshot before = _remoteSnapshots.empty() ? Snapshot() : _remoteSnapshots.front();
        snapshot.ServerTime > before.ServerTime) {
        const bool moved = before.Velocity.SqrLength() > MinRealtimeSpeedSqr &&
                           snapshot.ServerTime < before.ServerTime + RealtimeSnapshotFallbackWindow;
        _delay.Hear(moved ? before.ServerTime : snapshot.ServerTime - RealtimeSnapshotInterval,
                    Realtime().ServerTime());
    }
    Insert(snapshot);
    if (first) Show(GetProjectedSnapshot(snapshot, Realtime().ServerTime()));
}

void VehicleRemoteTransformInterpolator::Insert(const Snapshot& snapshot) {
    const auto place = std::ranges::find_if(
        _remoteSnapshots, [&](const Snapshot& each) { return each.ServerTime <= snapshot.ServerTime + SameTime; });
    if (place != _remoteSnapshots.end() && place->ServerTime >= snapshot.ServerTime - SameTime) {
        *place = snapshot;
        return;
    }
    _remoteSnapshots.insert(place, snapshot);
    if (_remoteSnapshots.size() > SnapshotBufferSize) _remoteSnapshots.pop_back();
}

VehicleRemoteTransformInterpolator::Snapshot VehicleRemoteTransformInterpolator::GetProjectedSnapshot(
    Snapshot snapshot, double serverTime) {
    const auto ahead = float(std::clamp(serverTime - snapshot.ServerTime, 0.0, MaxExtrapolationTime));
    snapshot.Velocity = Vector3::ClampLength(snapshot.Velocity, MaxSpeed);
    snapshot.Position += snapshot.Velocity * ahead;
    snapshot.Rotation = Turned(snapshot.Rotation, snapshot.AngularVelocity, ahead);
    // The line of its driver is silent: the vehicle hangs where it was, and must not push as if it still drove.
    if (serverTime > snapshot.ServerTime + LongestGap) snapshot.Velocity = snapshot.AngularVelocity = {};
    snapshot.ServerTime += ahead;
    return snapshot;
}

// --- Showing ---

// Moves the copy to where the vehicle should be now, or on a slow connection to where it was a moment ago.
void VehicleRemoteTransformInterpolator::FollowRemote() {
    const double clock = Realtime().ServerTime(), time = std::min(clock, _delay.Shown(clock) + MaxExtrapolationTime);
    auto known = std::ranges::find_if(_remoteSnapshots, [&](const Snapshot& each) { return each.ServerTime <= time; });
    if (known == _remoteSnapshots.end()) --known;
    const Snapshot target = GetProjectedSnapshot(*known, time);
    const float away = (_remoteVisual.Position - target.Position).SqrLength();
    if (!_remoteVisualInitialized || away > TeleportDistance * TeleportDistance) {
        _remoteSnapshots.erase(known + 1, _remoteSnapshots.end());
        return Show(target);
    }
    const double now = Time().RealNow(), before = std::exchange(_remoteLastVisualUpdateTime, now);
    Smooth(target, before > 0 ? float(std::max(now - before, 0.0)) : 0);
}

void VehicleRemoteTransformInterpolator::Smooth(const Snapshot& target, float seconds) {
    seconds = std::min(seconds, MaxRemoteSmoothingDeltaTime);
    const float motion = 1 - std::exp(-MotionSmooth * seconds), pose = 1 - std::exp(-PoseSmooth * seconds);
    Snapshot& shown = _remoteVisual;
    shown.Velocity += (target.Velocity - shown.Velocity) * motion;
    shown.AngularVelocity += (target.AngularVelocity - shown.AngularVelocity) * motion;
    shown.Position = Vector3::Lerp(shown.Position + shown.Velocity * seconds, target.Position, pose);
    shown.Rotation = Quaternion::Slerp(Turned(shown.Rotation, shown.AngularVelocity, seconds), target.Rotation, pose);
    shown.Scale += (target.Scale - shown.Scale) * motion;
    // Skips vehicles that stand, as most do: their bodies need not be moved in every frame.
    constexpr float near = 1e-8f;  // square metres
    const bool stands = (shown.Position - transform.Position()).SqrLength() < near &&
                        (shown.Scale - transform.LocalScale()).SqrLength() < near &&
                        Quaternion::Angle(shown.Rotation, transform.Rotation()) < 0.01f;
    if (!stands) ApplyPose();
    // For physics the copy stands still, as it is set from place to place. It pushes with half of its speed, at which
    // two equal cars go on together when one drives into the other.
    constexpr float shared = 0.5f;
    constexpr float most = 30;  // metres a second: no car pushes harder, whatever speed a changed game claims for it
    _rigidbody->SetPushingVelocity(stands ? Vector3() : Vector3::ClampLength(shown.Velocity * shared, most));
    RollWheels(seconds);
}

// Turns the wheels of a copy, as physics doesn't. They still spring on the ground below.
void VehicleRemoteTransformInterpolator::RollWheels(float seconds) {
    const auto* vehicle = GetComponent<Trundor::VehicleController>();
    if (!vehicle) return;
    const auto* car = dynamic_cast<const Trundor::Car*>(vehicle);
    const float steering = car ? car->CurrentSteerAngle : 0;
    _rolled += Vector3::Dot(_remoteVisual.Velocity, transform.Forward()) * seconds;
    for (const auto& wheel : vehicle->Wheels) {
        if (!wheel || !wheel->WheelView || wheel->IsDead()) continue;
        wheel->Position = wheel->WheelCollider->GetPose().position;
        if (wheel->UpdateWheelPosition) wheel->WheelView->SetPosition(wheel->Position);
        const auto turned = float(std::fmod(_rolled / wheel->Radius() * RadiansToDegrees, 360));
        wheel->WheelView->SetRotation(transform.Rotation() *
                                      Quaternion::Euler(turned, wheel->SteerPercent * steering, 0));
    }
}

void VehicleRemoteTransformInterpolator::Show(const Snapshot& snapshot) {
    _remoteVisual = snapshot;
    _remoteVisualInitialized = true;
    _remoteLastVisualUpdateTime = Time().RealNow();
    ApplyPose();
}

void VehicleRemoteTransformInterpolator::ApplyPose() {
    transform.SetPose(_remoteVisual.Position, _remoteVisual.Rotation);
    transform.SetLocalScale(_remoteVisual.Scale);
}

}  // namespace game
