#pragma once

namespace game {

// The teams of the team shooter. `None` in all other games.
enum class TeamType { None, Alpha, Delta, All };

}  // namespace game
