#pragma once

#include "engine/net/NetworkView.h"
#include "engine/net/Player.h"
#include "online/session/GameModeSettings.h"
#include "online/session/Team.h"

namespace game::TarnwickOnline {

// A part of a match that has a copy on all devices. It knows whose it is and what is played.
class bl_RealtimeHelper : public NetworkComponent {
public:
    bool isMine() const;  // this device controls it
    static bool isConnected();
    static bool isRoomReady();  // in a room

    // Everybody for himself where nothing else is said.
    static GameModeSettings::GameMode GetGameMode();
    static bool isOneTeamMode() { return GetGameMode() == GameModeSettings::GameMode::FFA; }
    static Team myTeam();
    static Team GetTeamEnum(const Player& player);  // `All` for one without a team

    // The body or view with this id; null when it is gone.
    static GameObject* FindPlayerRoot(int viewId);
    static NetworkView* FindPlayerView(int viewId);
};

}  // namespace game::TarnwickOnline
