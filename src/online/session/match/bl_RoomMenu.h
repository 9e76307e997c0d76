#pragma once

#include "core/Singleton.h"
#include "engine/net/RealtimeListener.h"
#include "online/session/Team.h"

namespace game::TarnwickOnline {

// Actions of a player in a match besides playing: he pauses, joins a team and leaves.
class bl_RoomMenu : public Singleton<bl_RoomMenu>, public RealtimeListener {
public:
    bool isPaused = false;

    void TogglePause();
    // All players are told. The player's present body is replaced by a new one.
    void JoinTeam(Team team);
    void LeaveRoom();

    void OnLeftRoom() override;
};

}  // namespace game::TarnwickOnline
