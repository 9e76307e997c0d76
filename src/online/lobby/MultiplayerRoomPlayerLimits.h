#pragma once

#include <string_view>

#include "online/lobby/GameMode.h"

namespace game::TarnwickOnline {

// Corrects the mode of a room and the number of players. Soccer and role-play have maps of their own, and such a map
// decides both. Other rooms keep what their creator chose.
struct MultiplayerRoomPlayerLimits {
    static bool IsSoccerRoom(GameMode mode, std::string_view mapName);
    static bool IsRolePlayRoom(GameMode mode, std::string_view mapName);
    static GameMode NormalizeMode(GameMode mode, std::string_view mapName);
    static int GetMaxUsersCount(GameMode mode, std::string_view mapName, int fallbackMaxUsers);
};

}  // namespace game::TarnwickOnline
