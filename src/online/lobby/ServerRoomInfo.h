#pragma once

#include <optional>
#include <string>

#include "engine/net/RealtimeRecords.h"

namespace game {

enum class GameMode;  // see GameMode.h

namespace TarnwickOnline {

// A room as it is listed, chosen or played in.
struct ServerRoomInfo {
    std::string Name = {};
    GameMode Mode = {};        // FreeMode
    std::string MapName = {};  // the map's id
    int CurrentUsersCount = 0, MaxUsersCount = 0;
    bool IsPrivate = false;
    std::string Password = {};  // empty: none
    bool WithBots = false;
    bool MeetsOthers = false;  // players who ask for such a room at the same moment get one together
    std::optional<engine::RoomInfo> RoomInfo = {};  // the room's entry in the service's list
};

}  // namespace TarnwickOnline

}  // namespace game
