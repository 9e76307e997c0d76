#pragma once

#include "engine/base/Component.h"
#include "engine/net/RealtimeListener.h"

namespace engine {
class Room;
}

namespace game {

class TheTrain_Train;

// Keeps the train in one place for all players of a room. The host drives it. Twenty times a second he sends where it
// is, and once a second he writes that into the room's properties, for players who join later. The others follow the
// host and ask him to start and stop the train.
class TheTrain_TrainOnlineSync : public Component, public RealtimeListener {
public:
    static constexpr uint8_t TrainSnapshotEventCode = 91, TrainCommandEventCode = 92;

    bool IsActive() const;  // true in a room
    bool IsMoveCommandActive() const { return state.moving; }
    void InitializeOnlineState();
    void Tick();  // called in every frame; replaces the train's own driving
    void RequestMovementState(bool shouldMove);

    void OnRoomProperties(const ValueTable& changed) override;
    void OnPlayerProperties(Player& player, const ValueTable& changed) override;
    void OnHostSwitched(Player& host) override;
    void Wake() override;

private:
    // The last command, and where the train was at that time.
    struct State {
        bool moving = false;
        double time = 0;  // server time
        float position = 0, speed = 0;
    };
    struct Snapshot {
        float position = 0, speed = 0;
        double received = 0;  // real time of this device
    };

    TheTrain_Train& Train() const;
    float TimeStep();
    void DriveTrain();
    void FollowHost();
    State ReadState(const ValueTable& properties, bool& complete) const;
    State Standing() const;
    void WriteState();  // writes the current state into the room's properties
    void ApplyState(const State& known);
    void ReadRoom();
    void Commit(bool shouldMove);
    void OnCommand(const RoomEvent& event);
    void OnSnapshot(const RoomEvent& event);
    void ShowMovement();
    bool PassOnHosting(int player);
    void PassOnHostingOfWatcher();

    State state;
    bool initialized = false, shown = false, shownMoving = false, needsRoomState = false;
    bool followsSnapshot = false;
    Snapshot snapshot;
    double lastStep = 0, nextSnapshot = 0, nextRoomState = 0, nextCommand = 0;  // real time of this device
};

}  // namespace game
