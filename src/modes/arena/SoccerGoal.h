#pragma once

#include "engine/base/Component.h"

namespace game {

// The mouth of a goal: a ball that enters it counts for the team `_scoringTeam`.
class SoccerGoal : public Component {
public:
    enum class SoccerTeam { TeamA, TeamB };

    SoccerTeam _scoringTeam = SoccerTeam::TeamA;

    SoccerTeam ScoringTeam() const { return _scoringTeam; }

    void Wake() override;
    void OnTriggerStay(Collider& other) override;
};

}  // namespace game
