#pragma once

namespace game {

// The teams of the team shooter. `None`: whoever plays anything else.
enum class TeamType { None, Alpha, Delta, All };

}  // namespace game
