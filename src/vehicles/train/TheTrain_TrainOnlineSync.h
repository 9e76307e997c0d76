#pragma once

#include "engine/base/Component.h"
#include "engine/net/RealtimeListener.h"

namespace engine {
class Room;
}

namespace game {

class TheTrain_Train;

// Keeps the train in one place for all players of a room. The host drives it: he says twenty times a second where it
// is, and once a second he notes it in the room, from where those who come later work it out. The others follow him and
// ask him to start and stop it.
class TheTrain_TrainOnlineSync : public Component, public RealtimeListener {
public:
    static constexpr uint8_t TrainSnapshotEventCode = 91, TrainCommandEventCode = 92;

    bool IsActive() const;  // in a room
    bool IsMoveCommandActive() const { return state.moving; }
    void InitializeOnlineState();
    void Tick();  // in every frame, in place of the train's own driving
    void RequestMovementState(bool shouldMove);

    void OnRoomProperties(const ValueTable& changed) override;
    void OnPlayerProperties(Player& player, const ValueTable& changed) override;
    void OnHostSwitched(Player& host) override;
    void Wake() override;

private:
    // What was commanded last, and where the train was then.
    struct State {
        bool moving = false;
        double time = 0;  // of the server
        float position = 0, speed = 0;
    };
    struct Snapshot {
        float position = 0, speed = 0;
        double received = 0;  // own real time
    };

    TheTrain_Train& Train() const;
    float TimeStep();
    void DriveTrain();
    void FollowHost();
    State ReadState(const ValueTable& properties, bool& complete) const;
    State Standing() const;
    void WriteState();  // as it is now, into the room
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
    double lastStep = 0, nextSnapshot = 0, nextRoomState = 0, nextCommand = 0;  // own real time
};

}  // namespace game
