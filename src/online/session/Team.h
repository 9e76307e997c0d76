#pragma once

namespace game::TarnwickOnline {

// Side of a player in a room. The names are kept in the player's property "Team".
enum class Team { None, Team1, Team2, All };

}  // namespace game::TarnwickOnline
