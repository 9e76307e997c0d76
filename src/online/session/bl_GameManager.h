#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/net/RealtimeListener.h"
#include "online/session/GameModeSettings.h"
#include "online/session/MatchState.h"
#include "online/session/ZarvekPlayer.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

class bl_PlayerReferences;
class IGameMode;

// Gives this device's player his bodies in the room, one after the other, and knows who else takes part in the match
// and in which phase it is.
class bl_GameManager : public game::Singleton<bl_GameManager, bl_RealtimeHelper>, public RealtimeListener {
public:
    // --- This device's player ---
    Ref<GameObject> LocalPlayer;  // the player's body; null before he enters the game and while he is dead
    Ref<bl_PlayerReferences> LocalPlayerReferences;
    ZarvekPlayer LocalActor;
    bool IsLocalWaitingForSpawn = false;
    int SuicideCount = 0;

    // Removes the old body first. Returns whether the player has a new one.
    bool SpawnPlayer(Team playerTeam);
    // Called when the player has died: opens the death screen, whose button gives him the next body.
    void RespawnLocalPlayerAfter();
    void ForceRespawnPlayer();
    bool SpawnPlayerIfAlreadyInstanced();
    void SetLocalPlayerToTeam(Team team);  // the next body belongs to it
    void DestroyPlayer(bool ActiveCamera);
    // Kills the player at his own wish. After too many times he is sent to the main menu.
    bool Suicide(bool increaseWarnings);

    // --- All participants ---
    std::vector<ZarvekPlayer> OthersActorsInScene;
    const ZarvekPlayer* GetZarvekActor(int viewId) const;  // finds this device's player, too; null for an unknown id
    // Finds this device's player, too. Null for a player who takes no part.
    const ZarvekPlayer* FindActor(const Player& player) const;
    void MarkDead(const NetworkView& body);
    std::vector<const ZarvekPlayer*> GetZarvekPlayerInTeam(Team team) const;
    std::vector<const ZarvekPlayer*> GetNonTeamMatePlayers() const;

    // --- The match ---
    MatchState GameMatchState() const { return matchState; }
    void SetGameState(MatchState state);  // only the host's call counts
    bool GameFinish = false;              // no player gets a new body any more
    Event<> onAllPlayersRequiredIn;
    // Whether the match has to wait for more players. If so, all devices are told.
    bool WaitForPlayers(int MinPlayers);
    int WaitingPlayersAmount = 1;
    void CheckPlayersInMatch();  // begins the match when enough players are there
    float PlayedTime() const;    // seconds since this device's player came into the game

    // Rules of this match. The first ones that are registered for the room's mode stay.
    Ref<IGameMode> GameModeLogic;
    bool IsGameMode(GameModeSettings::GameMode mode, IGameMode& logic);
    void SetPoint(int points, GameModeSettings::GameMode mode, Team team);
    void OnLocalPlayerKill();
    void OnGameTimeFinish(bool gameOver);

    void OnPlayerEntered(Player& newcomer) override;
    void OnPlayerLeft(Player& leaver) override;
    void OnPlayerProperties(Player& player, const ValueTable& changed) override;
    void OnHostSwitched(Player& host) override;

    void Wake() override;
    void Start() override;

    static MethodTable Methods();

private:
    Routine EnterGame();
    bool SpawnPlayerModel(Team team);
    bool HasPlayersToStart() const;
    void RegisterZarvekPlayer(const ZarvekPlayer& actor);
    void RPCMatchState(MatchState state);
    void OnKick(const RoomEvent& event);
    void OnLobbyHostLeaves(const RoomEvent& event);

    MatchState matchState = MatchState::Starting;
    double startPlayTime = 0;
};

}  // namespace game::TarnwickOnline
