#pragma once

#include "online/session/match/ScoredMode.h"

namespace game::TarnwickOnline {

// Each kill is a point for the killer's team.
class bl_TeamDeathMatch : public TeamScoredMode {
public:
    void OnLocalPlayerKill() override { OnLocalPoint(1, myTeam()); }

protected:
    GameModeSettings::GameMode Mode() const override { return GameModeSettings::GameMode::TDM; }
};

}  // namespace game::TarnwickOnline
