#pragma once

#include <string_view>

#include "online/lobby/GameMode.h"

namespace game::TarnwickOnline {

// Soccer and role-play have maps of their own: who chooses the map also chooses the mode, and how many can play. Other
// rooms keep what their creator chose.
struct MultiplayerRoomPlayerLimits {
    static bool IsSoccerRoom(GameMode mode, std::string_view mapName);
    static bool IsRolePlayRoom(GameMode mode, std::string_view mapName);
    static GameMode NormalizeMode(GameMode mode, std::string_view mapName);
    static int GetMaxUsersCount(GameMode mode, std::string_view mapName, int fallbackMaxUsers);
};

}  // namespace game::TarnwickOnline
