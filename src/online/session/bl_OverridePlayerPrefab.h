#pragma once

// No scene of the game has this component.

#include <string>

#include "core/Singleton.h"
#include "online/session/bl_GameData.h"

namespace game::TarnwickOnline {

// Gives the players of a map other bodies than usual.
class bl_OverridePlayerPrefab : public Singleton<bl_OverridePlayerPrefab> {
public:
    std::string Team1Player, Team2Player;  // names of templates; empty: the usual body

    // If the map has no bl_OverridePlayerPrefab, all players have the usual body of their team.
    static std::string GetPlayerForTeam(Team team) {
        const auto other = Instance();
        const bool second = team == Team::Team2;
        const std::string name = !other ? "" : second ? other->Team2Player : other->Team1Player;
        const bl_GameData& usual = bl_GameData::Instance();
        return !name.empty() ? name : second ? usual.Player2 : usual.Player1;
    }
};

}  // namespace game::TarnwickOnline
