#pragma once

#include "core/Singleton.h"
#include "core/TeamType.h"

namespace game {

class CombatActorBase;
namespace TarnwickOnline {
class SpawnArea;
}

// The two teams of the team shooter. TeamBattle implements it.
class TeamsManager : public NewestSingleton<TeamsManager> {
public:
    bool IsRoundEnded = false;

    // The area in which the team's members appear; null: players appear at the usual place.
    virtual const TarnwickOnline::SpawnArea* GetSpawnArea(TeamType) const { return nullptr; }
    virtual void AddKills(TeamType team, int kills) = 0;  // called on the killer's device
    virtual void UpdateKills() = 0;                       // tells all players the score, if this device runs the match
    virtual void RespawnEnemy(CombatActorBase& actor) = 0;  // at a spawn point of its team
};

}  // namespace game
