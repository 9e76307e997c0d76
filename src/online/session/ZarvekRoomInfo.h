#pragma once

#include <string>

#include "online/session/GameModeSettings.h"

namespace game::TarnwickOnline {

// The match of a room, as the room's properties describe it. Properties that are missing have these values.
struct ZarvekRoomInfo {
    std::string roomName, mapName, sceneName;
    GameModeSettings::GameMode gameMode = GameModeSettings::GameMode::FFA;
    int goal = 9999999;
    int time = 9999999;    // seconds
    int maxPing = 999999;  // milliseconds
    int maxPlayers = 0;
    bool friendlyFire = true;
    bool withBots = false;
    bool autoTeamSelection = false;
    RoundStyle roundStyle = RoundStyle::OneMacht;
};

}  // namespace game::TarnwickOnline
