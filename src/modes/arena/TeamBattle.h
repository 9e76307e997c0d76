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

// The battle of two teams in a room: the members of the teams, their kills, and the bots that fill them up. TeamKills
// keeps the rounds, and the device that runs them runs the battle too.
class TeamBattle : public TeamsManager, public Streamed, public RealtimeListener {
public:
    static TeamBattle* Instance() { return dynamic_cast<TeamBattle*>(TeamsManager::Instance()); }

    struct TeamPreset {
        Ref<TarnwickOnline::SpawnArea> Spawner;  // null: the map has no area for this team
        int Kills = 0;
    };
    TeamPreset _alphaTeam, _deltaTeam;
    // The player whose device runs the rounds has chosen a team and so begun the round; the others may choose only now.
    bool IsMasterStartsGame = false;

    bool DecidesHere() const;
    int Decider() const;  // number of the player whose device runs the battle
    TarnwickOnline::SpawnArea* GetSpawnArea(TeamType team) const override;
    // Called when the local player has chosen a team. The player replaces a bot, and on the device that runs the battle
    // this begins a round.
    void Join(TeamType team);
    // For the device that runs the battle; the others follow.
    void EndRound();
    void RestartGame();  // clears all kills, and lets the players choose their teams again
    void TakeOverBots();
    // Whether the actor is one of the room's bots, also before it is in a team. Characters that players placed from the
    // catalogue are none.
    static bool IsBot(const game::CombatActorBase& actor);

    void AddKills(TeamType team, int kills) override;
    void UpdateKills() override;
    // Games of earlier versions don't write the score that the room keeps. The first player with a newer game writes it
    // for them. Returns whether this device does so for the player.
    bool KeepsScoreFor(int player) const;
    void SetScore(int alphaKills, int deltaKills);
    void RespawnEnemy(game::CombatActorBase& actor) override;

    void Stream(NetworkStream& stream) override;
    void Start() override;
    void Update() override;
    void OnPlayerProperties(Player& player, const ValueTable& changed) override;
    void OnRoomProperties(const ValueTable& changed) override;
    void OnPlayerLeft(Player& leaver) override;
    void OnHostSwitched(Player& host) override;

    static MethodTable Methods();

private:
    // A bot that is still loading. It counts as a member of its team from the moment it was ordered.
    struct Order {
        int number;
        TeamType team;
    };

    NetworkView& View() const { return *GetComponent<NetworkView>(); }
    void ResetRound(int playerId, const CallInfo& info);

    void DeactivateFighters();
    void StartEnemiesSpawner();
    void SpawnEnemy(TeamType team);
    Routine BringEnemy(Order order);
    void PutInTeam(game::CombatActorBase& bot, TeamType team) const;
    int MembersOf(TeamType team) const;
    void SpawnEnemyOnRoomLeft(TeamType team);
    void ReplaceBotByPlayer(TeamType playerTeam, const CallInfo& info);

    double nextCount = 0;
    std::map<int, int> knownKills;  // kills of each player at his last report, by player number
    std::set<int> joined;           // players who have replaced a bot in this round
    std::vector<Order> orders;
    int lastOrder = 0;
};

}  // namespace game
