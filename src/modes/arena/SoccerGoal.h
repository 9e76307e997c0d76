#pragma once

#include "engine/base/Component.h"

namespace game {

// The mouth of a goal: the ball in it counts for this team.
class SoccerGoal : public Component {
public:
    enum class SoccerTeam { TeamA, TeamB };

    SoccerTeam _scoringTeam = SoccerTeam::TeamA;

    SoccerTeam ScoringTeam() const { return _scoringTeam; }

    void Wake() override;
    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
