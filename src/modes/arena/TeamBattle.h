#pragma once

#include <map>
#include <set>
#include <vector>

#include "engine/base/Routine.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"
#include "modes/arena/TeamsManager.h"

namespace game {

namespace TarnwickOnline {
class SpawnArea;
}

// The battle of two teams in a room: who belongs to them, their kills, and the bots that fill them up. Its rounds are
// those of TeamKills, and who decides for them runs the battle.
class TeamBattle : public TeamsManager, public Streamed, public RealtimeListener {
public:
    static TeamBattle* Instance() { return dynamic_cast<TeamBattle*>(TeamsManager::Instance()); }

    struct TeamPreset {
        Ref<TarnwickOnline::SpawnArea> Spawner;  // where the map says nothing
        int Kills = 0;
    };
    TeamPreset _alphaTeam, _deltaTeam;
    // The host has chosen his team: now the others may.
    bool IsMasterStartsGame = false;

    bool DecidesHere() const;
    int Decider() const;  // the number of the player on whose device it is decided
    TarnwickOnline::SpawnArea* GetSpawnArea(TeamType team) const override;
    // The own player has chosen a team. He takes the place of a bot, and if he decides, a round begins.
    void Join(TeamType team);
    // For who decides. All others follow.
    void EndRound();
    void RestartGame();  // everybody begins from nothing, and chooses his team again
    void TakeOverBots();

    // Adds to the score what has been won since it was last called. All devices count along: whoever takes over knows
    // what the score holds.
    void CountKills();
    void UpdateKills() override;
    void RespawnEnemy(game::CombatActorBase& actor) override;

    void Stream(NetworkStream& stream) override;
    void Update() override;
    void OnPlayerProperties(Player& player, const ValueTable& changed) override;
    void OnPlayerLeft(Player& leaver) override;
    void OnHostSwitched(Player& host) override;

    static MethodTable Methods();

private:
    // A bot takes a while to come. He counts from the moment on in which he was ordered.
    struct Order {
        int number;
        TeamType team;
    };

    NetworkView& View() const { return *GetComponent<NetworkView>(); }
    void ResetRound(int playerId, const CallInfo& info);

    void LetFightersRest();
    void StartEnemiesSpawner();
    void SpawnEnemy(TeamType team);
    Routine BringEnemy(Order order);
    void PutInTeam(game::CombatActorBase& bot, TeamType team) const;
    int MembersOf(TeamType team) const;
    void Count(int fighter, TeamType team, int kills);
    void CountKillsOf(const Player& player);
    void SpawnEnemyOnRoomLeft(TeamType team);
    void ReplaceBotByPlayer(TeamType playerTeam, const CallInfo& info);

    double nextCount = 0;
    std::map<int, int> counted;  // kills of each fighter that his team already has: players by their numbers below 0
    std::set<int> joined;        // the players who have taken a bot's place in this round
    std::vector<Order> orders;
    int lastOrder = 0;
};

}  // namespace game
