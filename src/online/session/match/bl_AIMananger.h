#pragma once

#include <string_view>
#include <vector>

#include "online/session/ZarvekPlayer.h"

namespace game::TarnwickOnline {

// The bots of the match's own modes. No room of the game has any: its bots are actors.
struct bl_AIMananger {
    static std::vector<ZarvekPlayer> GetAllBotsInTeam(Team) { return {}; }
    static const ZarvekPlayer* GetBotStatistics(std::string_view /*name*/) { return nullptr; }
    static void SetBotKill(std::string_view /*name*/) {}  // counts for nobody
};

}  // namespace game::TarnwickOnline
