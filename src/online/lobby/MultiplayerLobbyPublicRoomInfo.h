#pragma once

#include <string>

#include "engine/net/RealtimeRecords.h"

namespace game::TarnwickOnline {

// A map that the lobby offers for playing with anybody, or one of its public rooms.
struct MultiplayerLobbyPublicRoomInfo {
    std::string RoomName = {};  // empty for a map if none of its rooms has a free place
    std::string DisplayName = {};
    std::string RegionToken = {};
    std::string MapId = {};
    int PlayerCount = 0;  // for a map: in all its rooms
    int MaxPlayers = 0;   // in each room
    engine::RoomInfo RoomInfo = {};
};

}  // namespace game::TarnwickOnline
