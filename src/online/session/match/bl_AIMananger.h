#pragma once

#include <string_view>
#include <vector>

#include "online/session/ZarvekPlayer.h"

namespace game::TarnwickOnline {

// The bots that the modes of a match know. No room has any: the bots of this game are actors.
struct bl_AIMananger {
    static std::vector<ZarvekPlayer> GetAllBotsInTeam(Team) { return {}; }
    static const ZarvekPlayer* GetBotStatistics(std::string_view /*name*/) { return nullptr; }
    static void SetBotKill(std::string_view /*name*/) {}  // counts for nobody
};

}  // namespace game::TarnwickOnline
