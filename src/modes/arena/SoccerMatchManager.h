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

// Runs a soccer match. There is one only on soccer maps: it counts goals, brings the ball back, sends each player to
// his side when a match begins, and keeps the pitch clear of things. Players take turns in joining the two teams. Alone
// nobody has a match, but the ball rolls.
class SoccerMatchManager : public Singleton<SoccerMatchManager, Match>, public RealtimeListener {
public:
    enum class MatchState { WaitingToStart, Playing, GoalReset, Finished };
    using SoccerTeam = SoccerGoal::SoccerTeam;

    // --- The match. Times are in seconds. ---
    int _goalsToWin = 5;
    float _scoreCooldownSeconds = 1;  // after a goal, and after the ball came back
    float _goalResetDelaySeconds = 1.5f;
    bool _autoStartMatch = true, _autoRestartAfterMatchEnd = true;
    int _minPlayersToAutoStart = 2;
    float _autoStartCheckDelaySeconds = 0.5f, _matchRestartDelaySeconds = 5;
    Ref<SoccerBall> _ball;                      // none: that of the scene
    Ref<Transform> _ballCenterPoint;            // none: where the ball stood at first
    bool _useWorldDepthForWeaponCamera = true;  // walls and the ball hide what the player holds

    // --- Where players begin ---
    std::vector<Ref<SoccerPlayerSpawnPoint>> _teamASpawnPoints, _teamBSpawnPoints;  // none: those of the scene
    bool _teleportPlayersOnMatchStart = true, _autoFindSpawnPoints = true, _autoAssignTeamIfMissing = true;
    float _spawnVerticalOffset = 0.15f, _spawnOverflowSpacing = 1.25f;  // metres
    float _localPlayerSpawnWaitSeconds = 3;

    // --- What they may place ---
    bool _restrictPlayerPlacement = true, _autoFindPlacementBlockZones = true;
    std::vector<Ref<SoccerPlacementBlockZone>> _placementBlockZones;
    float _playerPlacementCooldownSeconds = 3;       // real seconds from one thing to the next
    float _placementMessageCooldownSeconds = 0.75f;  // real seconds from one refusal to the next

    // --- On all devices ---
    Event<int, int> ScoreChanged;
    Event<> MatchStarted, MatchStopped;
    Event<SoccerTeam> MatchFinished;  // the team that has won
    int TeamAScore() const { return _teamAScore; }
    int TeamBScore() const { return _teamBScore; }
    bool HasWinner() const { return _hasWinner; }
    SoccerTeam WinningTeam() const { return _winningTeam; }
    bool HasLocalTeamWon() const { return localTeamWon; }  // whichever team he may be in since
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

    // --- Teams: before a match, who came first is in the first, the next in the second, and so on. Until it is over
    // all keep their sides, and who comes joins the smaller one. ---
    static bool IsCurrentRoomSoccer();
    static TarnwickOnline::Team GetSoccerRealtimeTeamByJoinOrder(const Player& player);
    static void EnsureLocalSoccerTeamAssigned();
    static SoccerTeam LocalTeam();

    // --- The own player (SoccerMatchManager.Players.cpp) ---
    // Whether he may place something there now, and if not, why. With `consumeCooldown` he does.
    bool CanPlaceObjectAt(Vector3 position, bool consumeCooldown, std::string& reason);
    void ShowPlacementDeniedMessage(const std::string& reason);
    void TeleportLocalPlayerToTeamSpawn();
    // He is about to be away: the ball rolls on.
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
    void Begin() override;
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
    // To all, in one order.
    template <ListedMethod M> void Tell(M method, const Arguments<M>& values = {}) {
        View().CallWith(CallName(method), Target::All.ViaServer(), values);
    }
    void SetState(MatchState state, float seconds = 0);
    void ResetBallToCenter();
    void StopMatchAndWaitForPlayers();
    void CatchUp();

    // --- Said by who decides ---
    void SyncScore(int teamAScore, int teamBScore, SoccerTeam scoringTeam);
    void SyncMatchState(MatchState state);
    void SyncMatchStarted();
    void SyncMatchFinished(SoccerTeam winner);
    void SyncBallReset(Vector3 position, Quaternion rotation, float scoreLockSeconds);
    void SyncMatchStopped();

    // --- The own player ---
    void ResolvePlayerSpawnPoints();
    int GetLocalTeamMemberIndex(TarnwickOnline::Team team) const;
    void ScheduleLocalPlayerTeleportToTeamSpawn();
    Routine TeleportWhenReady();
    void OnSpawned(LocalPlayer& player);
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
    bool isInTeam = false;  // the own player, since he came here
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
