#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Quaternion.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeRecords.h"
#include "engine/net/ShowDelay.h"
#include "engine/physics/Body.h"

namespace game {

// Moves the copies of a vehicle in a room. The device that controls the vehicle sends its pose and speed twenty times a
// second. On the others the copy glides towards where the vehicle should be by now, and jumps only if it is more than
// 8 m off. Everything that drives or flies has one in a room.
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

    Vector3 ShownVelocity() const { return _remoteVisual.Velocity; }  // of the copy, metres a second
    void RefreshOwnershipState();                                     // call it when the controller may have changed
    // Lets the vehicle hang in the air if a tool has frozen it there or makes it float, until a player drives it.
    void ObeyTools();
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
    void Show(const Snapshot& snapshot);  // moves the copy there at once
    void ApplyPose();
    void RollWheels(float seconds);

    Ref<Body> _rigidbody;
    Ref<NetworkView> _realtimeView;
    bool _defaultUseGravity = false, _defaultInterpolation = false;
    bool _lastOwnershipState = false;
    std::vector<Snapshot> _remoteSnapshots;  // newest first
    ShowDelay _delay;                        // delay of the messages from the vehicle's controller
    Snapshot _remoteVisual;                  // the copy as it is shown
    bool _remoteVisualInitialized = false;
    bool _ownerHasSpoken = false;  // the controller has sent a snapshot since this device follows it
    double _rolled = 0;            // metres
    // Real time of this device, in seconds.
    double _remoteLastVisualUpdateTime = 0, _nextRealtimeSnapshotTime = 0;
    double _lastRealtimeSnapshotReceivedLocalTime = -1e9;
};

}  // namespace game
