#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeListener.h"
#include "online/session/level/bl_CameraRay.h"

namespace game::TarnwickOnline {

// A door that players who stand in front of it open and close, for all in the room.
class bl_BasicDoor : public Component, public SeenByPlayer {
public:
    enum class State { Close, OpenToOutside, OpenToInside };

    Ref<Transform> doorPivot;                                                             // the part that turns
    float TransitionDuration = 1;                                                         // seconds
    Vector3 CloseRotation, OpenInsideRotation{0, 95, 0}, OpenOutsideRotation{0, -95, 0};  // degrees
    AudioClipRef OpenSound, CloseSound;

    State DoorState() const { return state; }
    void SwithState();
    void SetDoorState(State newState);
    void SetDoorStateInstantly(State newState);

    void OnRayDetectedByPlayer() override;
    void OnUnDetectedByPlayer() override;

private:
    State GetOpenDirection() const;  // away from this device's player
    Quaternion Turn() const;
    Routine DoTransition();

    State state = State::Close;
    RoutineHandle motion;
};

// Keeps the doors of a map the same on all devices.
class bl_DoorManager : public Singleton<bl_DoorManager>, public RealtimeListener {
public:
    std::vector<Ref<bl_BasicDoor>> allDoors;  // a door's place in this list is its number in messages

    void SentDoorStateToAll(const bl_BasicDoor& door, bl_BasicDoor::State state);

    void Wake() override;
    void OnPlayerEntered(Player& newcomer) override;

private:
    void OnEvent(const RoomEvent& event);
    void PrepareAllDoors(const std::string& states);
};

}  // namespace game::TarnwickOnline
