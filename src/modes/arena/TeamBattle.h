#pragma once

#include <set>

#include "engine/net/NetworkView.h"
#include "modes/arena/TeamsManager.h"

namespace game {

namespace TarnwickOnline {
class SpawnArea;
}

// The battle of two teams in a room. The host runs it; all others have what he streams, so that whoever is host next
// goes on from there.
class TeamBattle : public TeamsManager, public Streamed {
public:
    static TeamBattle* Instance() { return dynamic_cast<TeamBattle*>(TeamsManager::Instance()); }

    struct TeamPreset {
        Ref<TarnwickOnline::SpawnArea> Spawner;  // none: the map's
        int Kills = 0;
    };
    TeamPreset alphaTeam, deltaTeam;
    // The host has chosen his team: now the others may.
    bool IsMasterStartsGame = false;

    TarnwickOnline::SpawnArea* GetSpawnArea(TeamType team) const;
    // For the host. All others follow.
    void EndRound();
    void RestartGame();  // everybody begins from nothing, and chooses his team again
    // The own player has joined a team. He takes the place of a bot.
    void TakePlace(TeamType team);

    void UpdateKills() override;
    void RespawnEnemy(game::CombatActorBase& actor) override;

    void Stream(NetworkStream& stream) override;
    void Update() override;

    static MethodTable Methods();

private:
    void LetFightersRest();
    NetworkView& View() const { return *GetComponent<NetworkView>(); }
    void ResetRound(const CallInfo& info);
    void ReplaceBotByPlayer(TeamType playerTeam, const CallInfo& info);

    double nextCount = 0;
    std::set<int> joined;  // the players who have taken a bot's place in this round
};

}  // namespace game
