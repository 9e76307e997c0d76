#pragma once

#include "modes/arena/SoccerGoal.h"

namespace game {

// A place where a player of this team starts each match. Points with a lower order are taken first.
class SoccerPlayerSpawnPoint : public Component {
public:
    SoccerGoal::SoccerTeam _team = SoccerGoal::SoccerTeam::TeamA;
    int _order = 0;

    SoccerGoal::SoccerTeam Team() const { return _team; }
    int Order() const { return _order; }
};

}  // namespace game
