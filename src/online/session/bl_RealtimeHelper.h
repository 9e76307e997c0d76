#pragma once

#include "engine/net/NetworkView.h"
#include "engine/net/Player.h"
#include "online/session/GameModeSettings.h"
#include "online/session/Team.h"

namespace game::TarnwickOnline {

// Base of the parts of a match that have a copy on all devices. Tells who controls them and what is played.
class bl_RealtimeHelper : public NetworkComponent {
public:
    bool isMine() const;  // this device controls the object
    static bool isConnected();
    static bool isRoomReady();  // this device is in a room

    // FFA, everybody for himself, if the room does not say.
    static GameModeSettings::GameMode GetGameMode();
    static bool isOneTeamMode() { return GetGameMode() == GameModeSettings::GameMode::FFA; }
    static Team myTeam();
    static Team GetTeamEnum(const Player& player);  // `All` for a player without a team

    // The body or view with this id; null when it is gone.
    static GameObject* FindPlayerRoot(int viewId);
    static NetworkView* FindPlayerView(int viewId);
};

}  // namespace game::TarnwickOnline
