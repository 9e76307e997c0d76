#pragma once

namespace game {

// The two teams of the team shooter.
class TeamsManager {
public:
    enum class TeamType { None, Alpha, Delta, All };
};

}  // namespace game
