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

// Gives the own player a body in the room, again and again, and knows who else takes part in the match and how far it
// is.
class bl_GameManager : public game::Singleton<bl_GameManager, bl_RealtimeHelper>, public RealtimeListener {
public:
    // --- The own player ---
    Ref<GameObject> LocalPlayer;  // his body; none until he is in the game, and when he is dead
    Ref<bl_PlayerReferences> LocalPlayerReferences;
    ZarvekPlayer LocalActor;
    bool IsLocalWaitingForSpawn = false;
    int SuicideCount = 0;

    // Takes the old body away first. Answers whether he has a new one.
    bool SpawnPlayer(Team playerTeam);
    // He has died: the screen of his death opens, and its button gives him the next body.
    void RespawnLocalPlayerAfter();
    void ForceRespawnPlayer();
    bool SpawnPlayerIfAlreadyInstanced();
    void SetLocalPlayerToTeam(Team team);  // the next body has it
    void DestroyPlayer(bool ActiveCamera);
    // He wants to die. Whoever does so too often goes home.
    bool Suicide(bool increaseWarnings);

    // --- All who take part ---
    std::vector<ZarvekPlayer> OthersActorsInScene;
    const ZarvekPlayer* GetZarvekActor(int viewId) const;       // also the own one; null for nobody
    const ZarvekPlayer* FindActor(const Player& player) const;  // the same
    void MarkDead(const NetworkView& body);
    std::vector<const ZarvekPlayer*> GetZarvekPlayerInTeam(Team team) const;
    std::vector<const ZarvekPlayer*> GetNonTeamMatePlayers() const;

    // --- The match ---
    MatchState GameMatchState() const { return matchState; }
    void SetGameState(MatchState state);  // the host's
    bool GameFinish = false;              // nobody comes into the game any more
    Event<> onAllPlayersRequiredIn;
    // Whether it has to wait for more players. Then all devices know.
    bool WaitForPlayers(int MinPlayers);
    int WaitingPlayersAmount = 1;
    void CheckPlayersInMatch();  // it begins when enough are there
    float PlayedTime() const;    // seconds since the own player came into the game

    // What counts in this match. The first one whose mode is the room's stays.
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
    static bool ReturnIfLobbyHostLeft();

    MatchState matchState = MatchState::Starting;
    double startPlayTime = 0;
};

}  // namespace game::TarnwickOnline
