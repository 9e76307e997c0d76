#pragma once

#include "core/Singleton.h"
#include "core/TeamType.h"

namespace game {

class CombatActorBase;
namespace TarnwickOnline {
class SpawnArea;
}

// The two teams of the team shooter, and its rounds.
class TeamsManager : public NewestSingleton<TeamsManager> {
public:
    bool IsRoundEnded = false;

    // Where the team comes into the game; null: wherever everybody does.
    virtual const TarnwickOnline::SpawnArea* GetSpawnArea(TeamType) const { return nullptr; }
    virtual void UpdateKills() = 0;
    virtual void RespawnEnemy(CombatActorBase& actor) = 0;  // at a spawn point of its team
};

}  // namespace game
