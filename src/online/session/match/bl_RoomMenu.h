#pragma once

#include "core/Singleton.h"
#include "engine/net/RealtimeListener.h"
#include "online/session/Team.h"

namespace game::TarnwickOnline {

// What a player of a match does besides playing: he pauses, joins a team and leaves.
class bl_RoomMenu : public Singleton<bl_RoomMenu>, public RealtimeListener {
public:
    bool isPaused = false;

    void TogglePause();
    // All read of it. Whoever has a body begins anew with the next one.
    void JoinTeam(Team team);
    void LeaveRoom();

    void OnLeftRoom() override;
};

}  // namespace game::TarnwickOnline
