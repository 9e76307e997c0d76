#include "modes/arena/SoccerMatchManager.h"

#include <algorithm>
#include <array>
#include <utility>

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/TellPlayer.h"
#include "engine/base/Clock.h"
#include "engine/base/EnumNames.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/session/Belongings.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_Extensions.h"
#include "scene/DefaultObjectSpawner.h"
#include "vehicles/IVehicle.h"

namespace game {

using TarnwickOnline::bl_Extensions;
using TarnwickOnline::Team;

MethodTable SoccerMatchManager::Methods() {
    using Manager = SoccerMatchManager;
    return Match::Methods().With({{"SyncScore", &Manager::SyncScore, Caller::Owner},
                                  {"SyncMatchState", &Manager::SyncMatchState, Caller::Owner},
                                  {"SyncMatchStarted", &Manager::SyncMatchStarted, Caller::Owner},
                                  {"SyncMatchFinished", &Manager::SyncMatchFinished, Caller::Owner},
                                  {"SyncBallReset", &Manager::SyncBallReset, Caller::Owner},
                                  {"SyncMatchStopped", &Manager::SyncMatchStopped, Caller::Owner}});
}

void SoccerMatchManager::Wake() {
    if (const auto first = Instance(); first && first.Get() != this) {
        LoggerHelper::LogWarning("Multiple SoccerMatchManager instances found. Destroying duplicate.");
        return Destroy(this);
    }
    Match::Wake();
}

void SoccerMatchManager::Start() {
    EnsureLocalSoccerTeamAssigned();
    ResolvePlayerSpawnPoints();
    const Transform* center = _ballCenterPoint ? _ballCenterPoint.Get() : Ball() ? &Ball()->transform : nullptr;
    if (center) _ballStart = {center->Position(), center->Rotation()};
    nextStartCheck = Time().Now() + _autoStartCheckDelaySeconds;
    LocalPlayer::OnSpawned->Add(*this, &SoccerMatchManager::OnSpawned);
    StartRoutine(SetUpWeaponCamera());
    LoggerHelper::Log("Soccer match manager ready.");
}

void SoccerMatchManager::OnDestroy() { RestoreWeaponCamera(); }

SoccerBall* SoccerMatchManager::Ball() {
    if (!_ball) _ball = Ref<SoccerBall>(FindComponent<SoccerBall>());
    return _ball.Get();
}

// Without a room nobody else can come.
bool SoccerMatchManager::HasEnoughPlayers() const {
    return !Realtime().InRoom() || Players() >= std::max(_minPlayersToAutoStart, 1);
}

// --- On the device that runs the match ---

void SoccerMatchManager::SetState(MatchState state, float seconds) {
    _state = state;
    Enter(state, seconds);
    Tell(&SoccerMatchManager::SyncMatchState, {state});
}

// Puts those of the map's cars there that are missing, for all players of the room. Without a room they are there from
// the start.
void SoccerMatchManager::BringCars() {
    if (!Realtime().InRoom()) return;
    const auto spots = FindComponents<DefaultObjectSpawner>();
    const auto cars = FindComponents<IVehicle>();
    constexpr float apart = 6;  // metres from one car to the next
    auto missing = std::ssize(spots) - std::ssize(cars);
    for (DefaultObjectSpawner* spot : spots) {
        const bool isFree = std::ranges::none_of(cars, [&](IVehicle* car) {
            return Vector3::Distance(car->TargetTransform().Position(), spot->transform.Position()) < apart;
        });
        if (isFree && missing-- > 0) spot->Respawn();
    }
}

void SoccerMatchManager::Decide() {
    if (std::exchange(somebodyLeft, false) && !Is(MatchState::WaitingToStart) && !HasEnoughPlayers())
        StopMatchAndWaitForPlayers();
    if (!Is(MatchState::WaitingToStart) || !_autoStartMatch || Time().Now() < nextStartCheck) return;
    nextStartCheck = Time().Now() + _autoStartCheckDelaySeconds;
    if (HasEnoughPlayers()) StartMatch();
}

void SoccerMatchManager::OnTimeUp() {
    if (Is(MatchState::GoalReset)) {
        ResetBallToCenter();
        SetState(MatchState::Playing);
        LoggerHelper::Log("Soccer ball returned to center. Match continues.");
    } else if (Is(MatchState::Finished) && _autoRestartAfterMatchEnd) {
        HasEnoughPlayers() ? StartMatch() : StopMatchAndWaitForPlayers();
    }
}

void SoccerMatchManager::OnTakenOver() {
    CatchUp();
    somebodyLeft = true;
}

void SoccerMatchManager::TryScore(const SoccerGoal* goal, SoccerBall* ball) {
    const double now = Time().Now();
    if (!DecidesHere() || !goal || !ball || !ball->CanScore() || _state != MatchState::Playing ||
        now < _nextScoreAllowedTime)
        return;
    _nextScoreAllowedTime = now + _scoreCooldownSeconds;
    ball->LockScoring(_scoreCooldownSeconds);
    const SoccerTeam team = goal->ScoringTeam();
    ++(team == SoccerTeam::TeamB ? _teamBScore : _teamAScore);
    goalsA = _teamAScore;
    goalsB = _teamBScore;
    Tell(&SoccerMatchManager::SyncScore, {_teamAScore, _teamBScore, team});
    if (std::max(_teamAScore, _teamBScore) < _goalsToWin)
        return SetState(MatchState::GoalReset, _goalResetDelaySeconds);
    winner = int(team);
    SetState(MatchState::Finished, std::max(_matchRestartDelaySeconds, 0.01f));
    ResetBallToCenter();
    Tell(&SoccerMatchManager::SyncMatchFinished, {team});
}

void SoccerMatchManager::StartMatch() {
    if (!DecidesHere()) return LoggerHelper::Log("Soccer start ignored: only master client can start the match.");
    goalsA = 0;
    goalsB = 0;
    winner = -1;
    ResetBallToCenter();
    Enter(MatchState::Playing);
    Tell(&SoccerMatchManager::SyncMatchStarted);
}

void SoccerMatchManager::RestartMatch() {
    if (!DecidesHere()) return LoggerHelper::Log("Soccer restart ignored: only master client can restart the match.");
    LoggerHelper::Log("Soccer debug restart requested.");
    StartMatch();
}

void SoccerMatchManager::StopMatchAndWaitForPlayers() {
    goalsA = 0;
    goalsB = 0;
    winner = -1;
    ResetBallToCenter();
    Enter(MatchState::WaitingToStart);
    Tell(&SoccerMatchManager::SyncMatchStopped);
    nextStartCheck = Time().Now() + _autoStartCheckDelaySeconds;
}

void SoccerMatchManager::ResetBallToCenter() {
    _nextScoreAllowedTime = Time().Now() + _scoreCooldownSeconds;  // the ball still lies in the goal for a moment
    if (!Ball()) return LoggerHelper::LogWarning("Soccer ball reset failed: no SoccerBall found.");
    const Pose middle =
        _ballCenterPoint ? Pose{_ballCenterPoint->Position(), _ballCenterPoint->Rotation()} : _ballStart;
    Tell(&SoccerMatchManager::SyncBallReset, {middle.position, middle.rotation, _scoreCooldownSeconds});
    const auto [x, y, z] = middle.position;
    LoggerHelper::Log(Format("Soccer ball reset to center: ({0:F2}, {1:F2}, {2:F2}).", x, y, z));
}

// --- On all devices ---

void SoccerMatchManager::SyncScore(int teamAScore, int teamBScore, SoccerTeam scoringTeam) {
    _teamAScore = teamAScore;
    _teamBScore = teamBScore;
    ScoreChanged(teamAScore, teamBScore);
    LoggerHelper::Log(
        Format("Soccer score: Team A {0} - Team B {1}. Goal for {2}.", teamAScore, teamBScore, NameOf(scoringTeam)));
}

void SoccerMatchManager::SyncMatchState(MatchState state) {
    _state = state;
    LoggerHelper::Log(Format("Soccer state: {0}.", NameOf(state)));
}

// Removes the wrecks of the last match and brings back the cars that it has cost.
void SoccerMatchManager::ClearPitch() {
    for (const Wreckage* wreck : FindComponents<Wreckage>()) Destroy(wreck->gameObject);
    if (DecidesHere()) BringCars();
}

void SoccerMatchManager::SyncMatchStarted() {
    if (_hasWinner) ClearPitch();  // before the first match, the cars may still be loading
    _teamAScore = _teamBScore = 0;
    _hasWinner = false;
    _state = MatchState::Playing;
    ScoreChanged(0, 0);
    MatchStarted();
    ScheduleLocalPlayerTeleportToTeamSpawn();
    LoggerHelper::Log(Format("Soccer match started. First team to {0} goals wins.", _goalsToWin));
}

void SoccerMatchManager::SyncMatchFinished(SoccerTeam team) {
    _state = MatchState::Finished;
    _winningTeam = team;
    if (!std::exchange(_hasWinner, true)) {
        localTeamWon = LocalTeam() == team;
        // A dead player doesn't see the play screen, which shows the result to the others.
        if (!LocalPlayer::Instance()) TellPlayer(localTeamWon ? "Your team has won" : "Your team has lost");
    }
    MatchFinished(team);
    LoggerHelper::Log(Format("Soccer match finished. Winner: {0}. Final score Team A {1} - Team B {2}.", NameOf(team),
                             _teamAScore, _teamBScore));
}

void SoccerMatchManager::SyncBallReset(Vector3 position, Quaternion rotation, float scoreLockSeconds) {
    if (SoccerBall* ball = Ball())
        ball->ResetBall(position, rotation, scoreLockSeconds);
    else
        LoggerHelper::LogWarning("Soccer ball reset sync failed: no SoccerBall found.");
}

void SoccerMatchManager::SyncMatchStopped() {
    ClearPitch();
    _state = MatchState::WaitingToStart;
    _teamAScore = _teamBScore = 0;
    _hasWinner = false;
    ScoreChanged(0, 0);
    MatchStopped();
    TellThatItWaits();
    LoggerHelper::Log("Soccer match stopped: waiting for more players.");
}

// Takes phase and score from the room's properties, for players who joined late and missed the calls. The device that
// runs the match has entered the phase before its own SyncMatchStarted() comes back, and waits for that.
void SoccerMatchManager::CatchUp() {
    const auto state = CurrentPhase<MatchState>();
    const bool same = state == _state && goalsA == _teamAScore && goalsB == _teamBScore;
    if (same || (DecidesHere() && Is(MatchState::Playing) && _state == MatchState::WaitingToStart)) return;
    _state = state;
    _teamAScore = goalsA;
    _teamBScore = goalsB;
    ScoreChanged(_teamAScore, _teamBScore);
    if (state == MatchState::Finished && winner >= 0) SyncMatchFinished(SoccerTeam(winner.Get()));
}

// --- Teams ---

bool SoccerMatchManager::IsCurrentRoomSoccer() {
    using Limits = TarnwickOnline::MultiplayerRoomPlayerLimits;
    const Room* room = Realtime().CurrentRoom();
    if (!room) return false;
    const auto& selected = TarnwickOnline::NetCore::LastSelectedRoom();
    if (Instance() || Limits::IsSoccerRoom(selected.Mode, selected.MapName)) return true;
    return room->Get<std::string>("GameMode") == "Soccer" ||
           std::ranges::any_of(std::array{"MapName", "rLn", "rCsn"}, [&](const char* key) {
               return Limits::IsSoccerRoom(GameMode::KelvaryMod, room->Get<std::string>(key));
           });
}

Team SoccerMatchManager::GetSoccerRealtimeTeamByJoinOrder(const Player& player) {
    const Room* room = Realtime().CurrentRoom();
    if (!room) return Team::Team1;
    const auto& players = room->Players();
    const auto found = std::ranges::find(players, player.Number(), &Player::Number);
    return found != players.end() && (found - players.begin()) % 2 == 1 ? Team::Team2 : Team::Team1;
}

// Returns the team for the local player: the present one during a match, otherwise the smaller one. A team from a
// previous room doesn't count.
Team SoccerMatchManager::FindTeam() {
    const Player& me = Realtime().Me();
    const auto match = Instance();
    const bool wasInTeam = match && std::exchange(match->isInTeam, true);
    const auto state = MatchState(Realtime().CurrentRoom()->Get<int>(place.phase));
    const Team own = bl_Extensions::GetPlayerTeam(me), inTurn = GetSoccerRealtimeTeamByJoinOrder(me);
    if (state != MatchState::Playing && state != MatchState::GoalReset) return inTurn;
    if (wasInTeam && (own == Team::Team1 || own == Team::Team2)) return own;
    const auto others = [&](Team team) { return std::ssize(bl_Extensions::GetPlayersInTeam(team)) - (own == team); };
    const auto more = others(Team::Team1) - others(Team::Team2);
    return more == 0 ? inTurn : more > 0 ? Team::Team2 : Team::Team1;
}

void SoccerMatchManager::EnsureLocalSoccerTeamAssigned() {
    if (IsCurrentRoomSoccer()) JoinTeam(FindTeam());
}

void SoccerMatchManager::JoinTeam(Team team) {
    Player& me = Realtime().Me();
    const bool isNew = bl_Extensions::GetPlayerTeam(me) != team;
    if (isNew) bl_Extensions::SetPlayerTeam(me, team);
    const auto side = team == Team::Team2 ? TeamType::Delta : TeamType::Alpha;
    if (NetPlayer* own = NetPlayer::Instance(); own && own->Team != side) own->SetTeam(side);
    if (isNew) Realtime().SendNow();
}

SoccerMatchManager::SoccerTeam SoccerMatchManager::LocalTeam() {
    EnsureLocalSoccerTeamAssigned();
    const Team team = Realtime().InRoom() ? bl_Extensions::GetPlayerTeam(Realtime().Me()) : Team::None;
    if (team == Team::Team1 || team == Team::Team2) return team == Team::Team2 ? SoccerTeam::TeamB : SoccerTeam::TeamA;
    const NetPlayer* own = NetPlayer::Instance();
    return own && own->Team == TeamType::Delta ? SoccerTeam::TeamB : SoccerTeam::TeamA;
}

// When one team is empty, all players get new teams. Each device does this for its own player, by the order of joining.
void SoccerMatchManager::OnPlayerLeft(Player&) {
    somebodyLeft = true;
    const auto isEmpty = [](Team team) { return bl_Extensions::GetPlayersInTeam(team).empty(); };
    if (isEmpty(Team::Team1) || isEmpty(Team::Team2)) JoinTeam(GetSoccerRealtimeTeamByJoinOrder(Realtime().Me()));
}

void SoccerMatchManager::OnHostSwitched(Player&) {
    EnsureLocalSoccerTeamAssigned();
    somebodyLeft = true;
}

}  // namespace game
