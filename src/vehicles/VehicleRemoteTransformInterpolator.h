#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Quaternion.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeRecords.h"
#include "engine/net/ShowDelay.h"
#include "engine/physics/Body.h"

namespace game {

// Shows a vehicle of a room smoothly where another device moves it. That one says twenty times a second where the
// vehicle is and how it moves; here the copy glides after it, a little ahead of what was heard last, and jumps only
// when it is far off. Everything that drives or flies has one in a room.
class VehicleRemoteTransformInterpolator : public Component {
public:
    static constexpr uint8_t VehicleSnapshotEventCode = 93;

    struct Snapshot {
        Vector3 Position;
        Quaternion Rotation;
        Vector3 Scale = Vector3::One;
        Vector3 Velocity, AngularVelocity;  // metres and radians a second
        double ServerTime = 0;
    };

    Vector3 ShownVelocity() const { return _remoteVisual.Velocity; }  // of a copy, metres a second
    void RefreshOwnershipState();                                     // another device may move it from now on
    void SerializeState(NetworkStream& stream);

    void Wake() override;
    void LateUpdate() override;

private:
    bool ShouldProcess() const;
    void SwitchOwnership();
    void BecomeProxy();
    void OnSnapshot(const RoomEvent& event);
    Snapshot CurrentSnapshot() const;
    void BroadcastRealtimeSnapshotIfNeeded();
    void ApplyRemoteSnapshot(const Snapshot& snapshot);
    void Insert(const Snapshot& snapshot);
    static Snapshot GetProjectedSnapshot(Snapshot snapshot, double serverTime);
    void FollowRemote();
    void Smooth(const Snapshot& target, float seconds);
    void Show(const Snapshot& snapshot);  // at once
    void ApplyPose();
    void RollWheels(float seconds);

    Ref<Body> _rigidbody;
    Ref<NetworkView> _realtimeView;
    bool _defaultUseGravity = false, _defaultInterpolation = false;
    bool _lastOwnershipState = false;
    std::vector<Snapshot> _remoteSnapshots;  // newest first
    ShowDelay _delay;                        // of the line from its owner
    Snapshot _remoteVisual;                  // as it is shown
    bool _remoteVisualInitialized = false;
    bool _ownerHasSpoken = false;  // since this device follows him
    double _rolled = 0;            // metres
    // Own real time.
    double _remoteLastVisualUpdateTime = 0, _nextRealtimeSnapshotTime = 0;
    double _lastRealtimeSnapshotReceivedLocalTime = -1e9;
};

}  // namespace game
