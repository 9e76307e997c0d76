#pragma once

#include <string>

#include "engine/net/RealtimeRecords.h"

namespace game::TarnwickOnline {

// A map as the lobby offers it for playing with anybody, or one of its public rooms.
struct MultiplayerLobbyPublicRoomInfo {
    std::string RoomName = {};  // empty for a map without a room that has a place free
    std::string DisplayName = {};
    std::string RegionToken = {};
    std::string MapId = {};
    int PlayerCount = 0;  // of a map: in all its rooms
    int MaxPlayers = 0;   // of each room
    engine::RoomInfo RoomInfo = {};
};

}  // namespace game::TarnwickOnline
