#pragma once

namespace game::TarnwickOnline {

// On whose side a player of a room is. The names stand in his property "Team".
enum class Team { None, Team1, Team2, All };

}  // namespace game::TarnwickOnline
