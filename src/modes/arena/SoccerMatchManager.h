#pragma once

#include <string>
#include <vector>

#include "core/FixedViews.h"
#include "core/Singleton.h"
#include "engine/net/RealtimeListener.h"
#include "engine/render/Camera.h"
#include "modes/Match.h"
#include "modes/arena/SoccerBall.h"
#include "modes/arena/SoccerGoal.h"
#include "online/session/Team.h"

namespace game {

class LocalPlayer;
class SoccerPlacementBlockZone;
class SoccerPlayerSpawnPoint;

// Runs a soccer match; exists only on soccer maps. Counts goals, returns the ball to the centre, sends players to their
// side when a match begins, and keeps the pitch free of placed things. Players are assigned to the two teams in turn.
// Without a room, one player plays against nobody.
class SoccerMatchManager : public Singleton<SoccerMatchManager, Match>, public RealtimeListener {
public:
    enum class MatchState { WaitingToStart, Playing, GoalReset, Finished };
    using SoccerTeam = SoccerGoal::SoccerTeam;

    // --- The match. Times are in seconds. ---
    int _goalsToWin = 5;
    float _scoreCooldownSeconds = 1;  // after a goal, and after the ball has been reset
    float _goalResetDelaySeconds = 1.5f;
    bool _autoStartMatch = true, _autoRestartAfterMatchEnd = true;
    int _minPlayersToAutoStart = 2;
    float _autoStartCheckDelaySeconds = 0.5f, _matchRestartDelaySeconds = 5;
    Ref<SoccerBall> _ball;                      // null: the ball of the scene
    Ref<Transform> _ballCenterPoint;            // null: the place where the ball stood at first
    bool _useWorldDepthForWeaponCamera = true;  // walls and the ball hide what the player holds

    // --- Where players start ---
    std::vector<Ref<SoccerPlayerSpawnPoint>> _teamASpawnPoints, _teamBSpawnPoints;  // empty: those of the scene
    bool _teleportPlayersOnMatchStart = true, _autoFindSpawnPoints = true, _autoAssignTeamIfMissing = true;
    float _spawnVerticalOffset = 0.15f, _spawnOverflowSpacing = 1.25f;  // metres
    float _localPlayerSpawnWaitSeconds = 3;

    // --- Limits on placing things ---
    bool _restrictPlayerPlacement = true, _autoFindPlacementBlockZones = true;
    std::vector<Ref<SoccerPlacementBlockZone>> _placementBlockZones;
    float _playerPlacementCooldownSeconds = 3;       // real seconds between two placed things
    float _placementMessageCooldownSeconds = 0.75f;  // real seconds between two messages of refusal

    // --- The same on all devices ---
    Event<int, int> ScoreChanged;
    Event<> MatchStarted, MatchStopped;
    Event<SoccerTeam> MatchFinished;  // the team that has won
    int TeamAScore() const { return _teamAScore; }
    int TeamBScore() const { return _teamBScore; }
    bool HasWinner() const { return _hasWinner; }
    SoccerTeam WinningTeam() const { return _winningTeam; }
    bool HasLocalTeamWon() const { return localTeamWon; }  // stays true if the player changes teams afterwards
    MatchState State() const { return _state; }
    SoccerBall* Ball();
    static bool IsNetworked() { return SoccerBall::IsNetworked(); }
    bool IsAuthoritative() const { return DecidesHere(); }

    void TryScore(const SoccerGoal* goal, SoccerBall* ball);
    void StartMatch();
    void RestartMatch();
    void DebugStartMatch() { StartMatch(); }
    void DebugRestartMatch() { RestartMatch(); }
    void DebugTeleportLocalPlayerToTeamSpawn() { TeleportLocalPlayerToTeamSpawn(); }

    // --- Teams. Before a match, players are assigned in turn by the order in which they joined. During a match all
    // keep their team, and new players join the smaller one. ---
    static bool IsCurrentRoomSoccer();
    static TarnwickOnline::Team GetSoccerRealtimeTeamByJoinOrder(const Player& player);
    static void EnsureLocalSoccerTeamAssigned();
    static SoccerTeam LocalTeam();

    // --- The local player (SoccerMatchManager.Players.cpp) ---
    // Returns whether the local player may place something there now; if not, `reason` says why. With `consumeCooldown`
    // the placement counts, and the next one has to wait.
    bool CanPlaceObjectAt(Vector3 position, bool consumeCooldown, std::string& reason);
    void ShowPlacementDeniedMessage(const std::string& reason);
    void TeleportLocalPlayerToTeamSpawn();
    // Passes the ball to another device, because the local player is about to be away.
    static void TransferBallOwnershipFromLocalUnavailablePlayer();

    void Wake() override;
    void Start() override;
    void OnDestroy() override;
    void OnPlayerEntered(Player&) override { EnsureLocalSoccerTeamAssigned(); }
    void OnPlayerLeft(Player&) override;
    void OnHostSwitched(Player&) override;

    static MethodTable Methods();

protected:
    const Place& KeptAt() const override { return place; }
    void Begin() override { BringCars(); }
    void Decide() override;
    void OnTimeUp() override;
    void OnTakenOver() override;
    void OnPhase() override { CatchUp(); }
    void OnCounted() override { CatchUp(); }

private:
    static inline const Place place{FixedView::Soccer, "Soccer.Phase", "Soccer.End", "Soccer.Counts"};

    static TarnwickOnline::Team FindTeam();
    static void JoinTeam(TarnwickOnline::Team team);
    bool HasEnoughPlayers() const;
    // Calls a method on all devices. They all receive these calls in the same order.
    template <ListedMethod M> void Tell(M method, const Arguments<M>& values = {}) {
        View().CallWith(CallName(method), Target::All.ViaServer(), values);
    }
    void SetState(MatchState state, float seconds = 0);
    void BringCars();
    void ClearPitch();
    void ResetBallToCenter();
    void StopMatchAndWaitForPlayers();
    void CatchUp();

    // --- Called by the device that runs the match ---
    void SyncScore(int teamAScore, int teamBScore, SoccerTeam scoringTeam);
    void SyncMatchState(MatchState state);
    void SyncMatchStarted();
    void SyncMatchFinished(SoccerTeam winner);
    void SyncBallReset(Vector3 position, Quaternion rotation, float scoreLockSeconds);
    void SyncMatchStopped();

    // --- The local player ---
    void ResolvePlayerSpawnPoints();
    int GetLocalTeamMemberIndex(TarnwickOnline::Team team) const;
    void ScheduleLocalPlayerTeleportToTeamSpawn();
    Routine TeleportWhenReady();
    void OnSpawned(LocalPlayer& player);
    static void TellThatItWaits();
    Routine SetUpWeaponCamera();
    void ApplyWeaponCamera();
    void RestoreWeaponCamera();

    Kept<int> goalsA{*this, "A"}, goalsB{*this, "B"}, winner{*this, "Winner", -1};
    int _teamAScore = 0, _teamBScore = 0;
    MatchState _state = MatchState::WaitingToStart;
    bool _hasWinner = false;
    SoccerTeam _winningTeam = SoccerTeam::TeamA;
    bool localTeamWon = false;
    double _nextScoreAllowedTime = 0, nextStartCheck = 0;
    bool somebodyLeft = false;
    bool isInTeam = false;  // the local player has got a team since joining this room
    Pose _ballStart;
    RoutineHandle teleport;
    Ref<Camera> weaponCamera;
    struct {
        Camera::Clear clear;
        float near, far;
    } weaponCameraBefore = {};
    double _nextLocalPlacementAllowedTime = 0, _nextPlacementMessageAllowedTime = 0;
};

}  // namespace game
