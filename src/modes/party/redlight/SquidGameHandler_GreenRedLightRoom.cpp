#include "modes/party/redlight/SquidGameHandler_GreenRedLightRoom.h"

#include <algorithm>
#include <utility>

#include "catalogue/MainKelvaryPanel.h"
#include "core/Authority.h"
#include "core/GameStatus.h"
#include "core/TellPlayer.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "modes/RoomModeRules.h"
#include "online/building/BuildingPart.h"
#include "online/session/KeptByRoom.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "online/session/bl_SpawnPointManager.h"
#include "player/EraseMapButton.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"

namespace game {

using TarnwickOnline::bl_Extensions;

MethodTable SquidGameHandler_GreenRedLightRoom::Methods() {
    return Match::Methods().With(
        {{"PlaySoundOnShotRPC", &SquidGameHandler_GreenRedLightRoom::PlaySoundOnShotRPC, Caller::Anybody},
         {"OnPlayerCrossedFinishLineRPC", &SquidGameHandler_GreenRedLightRoom::OnPlayerCrossedFinishLineRPC,
          Caller::Anybody}});
}

bool SquidGameHandler_GreenRedLightRoom::IsGameAvailable() {
    return GameStatus::IsOnline() && !IsRoomOf(GameMode::Shooter5x5) && !IsRoomOf(GameMode::KillOrDie);
}

float SquidGameHandler_GreenRedLightRoom::StateDuration(State state) {
    switch (state) {
        case State::Preparation: return 90;
        case State::Game: return 220;
        case State::Break: return 300;
        default: return 0;
    }
}

// --- On the device that runs the match ---

// Remaining seconds of the phase, for the next device that runs the match. It continues with these, because the end in
// server time may have passed before it took over.
static const KeptByMatch timeLeft(150, {"rRgLct"});

void SquidGameHandler_GreenRedLightRoom::WriteTimeLeft() {
    const auto left = float(TimeLeft());
    if (std::exchange(_lastTimerValue, int(left)) != int(left))
        bl_Extensions::SetRedGreenLight_CurrentTime(*Realtime().CurrentRoom(), left);
}

void SquidGameHandler_GreenRedLightRoom::OnTakenOver() {
    const float left = bl_Extensions::GetRedGreenLight_CurrentTime(*Realtime().CurrentRoom());
    if (left <= 0) return OnTimeUp();
    Enter(GameState(), std::min(left, StateDuration(GameState())));
    lastRun = Realtime().ServerTime();
    EndIfNobodyRuns();
}

void SquidGameHandler_GreenRedLightRoom::OnTimeUp() {
    switch (GameState()) {
        case State::Preparation: EnterState(State::Game); return TurnGreen();
        case State::Game: return EnterState(State::Break);
        default: finished.Clear(); return EnterState(State::Preparation);
    }
}

void SquidGameHandler_GreenRedLightRoom::Decide() {
    if (!Realtime().InRoom()) return;  // the local player has just left the room
    WriteTimeLeft();
    // Players who have died after the finish have to run again.
    for (const auto& player : Realtime().CurrentRoom()->Players())
        if (const NetPlayer* each = NetPlayer::Of(player->Number()); each && !each->IsAlive())
            finished.Forget(player->Number());
    if (!Is(State::Game)) return;
    constexpr double patience = 20;  // seconds for which the others wait for a dead player to start again
    if (DoesAnybodyRun()) lastRun = Realtime().ServerTime();
    if (finished.Size() > 0 && Realtime().ServerTime() > lastRun + patience) return EnterState(State::Break);
    if (Realtime().ServerTime() >= lightEnds) red ? TurnGreen() : TurnRed();
}

void SquidGameHandler_GreenRedLightRoom::TurnGreen() {
    songNumber = std::min(songNumber + 1, _songClips->ClipsCount() - 1);
    red = false;
    lightEnds = Realtime().ServerTime() + _songClips->GetClip(songNumber)->Length();
}

void SquidGameHandler_GreenRedLightRoom::TurnRed() {
    red = true;
    lightEnds = Realtime().ServerTime() + Random().Range(RedLightMinDuration, RedLightMaxDuration);
}

// Whether a player who has a body now has not finished yet.
bool SquidGameHandler_GreenRedLightRoom::DoesAnybodyRun() const {
    return std::ranges::any_of(Realtime().CurrentRoom()->Players(), [&](const Player* player) {
        return NetPlayer::Of(player->Number()) && !HasFinished(player->Number());
    });
}

// Ends the run at once. It is asked only when somebody has finished or left: players who die later may start again.
void SquidGameHandler_GreenRedLightRoom::EndIfNobodyRuns() {
    if (!Realtime().InRoom()) return;  // the local player has just left the room
    if (!DecidesHere() || !Is(State::Game) || !HasFinished(Realtime().Me().Number())) return;
    if (!DoesAnybodyRun()) EnterState(State::Break);
}

// --- On all devices ---

void SquidGameHandler_GreenRedLightRoom::OnPhase() {
    const State before = std::exchange(seen, GameState());
    _startWall->SetActive(Is(State::Preparation));
    if (!Is(State::Game)) _dollSong->Stop();
    if (before == State::Game && LocalPlayer && LocalPlayer->Alive())
        LocalPlayer->CrossedFinishLine() ? TellPlayer("You made it!") : Shoot();
    if (before == State::Break) StartRoutine(BeginAnew());
    if (Is(State::Preparation) && !IsRoomOf(GameMode::BuildBattle)) StartRoutine(PutToolsAway());
}

void SquidGameHandler_GreenRedLightRoom::OnCounted() {
    if (!Is(State::Game) || std::exchange(heardUntil, double(lightEnds)) == lightEnds) return;
    _dollSong->Stop();
    const double left = lightEnds - Realtime().ServerTime();
    if (red || left <= 0) return;
    _dollSong->clip = _songClips->GetClip(songNumber);
    _dollSong->Play();
    // Players who join in the middle of the song hear the rest of it.
    if (const double past = _dollSong->clip->Length() - left; past > 0.3) _dollSong->SetTime(float(past));
}

// Plays at most one shot a second for each player.
void SquidGameHandler_GreenRedLightRoom::PlaySoundOnShotRPC(const CallInfo& info) {
    double& next = nextShot[info.sender];
    if (Time().RealNow() < next) return;
    next = Time().RealNow() + 1;
    const auto unused = std::ranges::find_if(_shotSounds, [](auto& each) { return !each->gameObject.ActiveSelf(); });
    AudioSource& shot = unused == _shotSounds.end() ? *_shotSounds.front() : **unused;
    shot.gameObject.SetActive(true);
    shot.PlayOneShot(shot.clip);
}

// --- The local player ---

void SquidGameHandler_GreenRedLightRoom::Start() {
    _playerTrigger->OnPlayerDetected.Add(*this, &SquidGameHandler_GreenRedLightRoom::OnPlayerCrossedFinishLine);
}

void SquidGameHandler_GreenRedLightRoom::Update() {
    _doll->RotateHead(RedLightEnabled() ? 180 : 0);
    NetPlayer* own = NetPlayer::Instance();
    if (!own) return;
    BindLocalPlayer(*own);
    // A dead player has to reach the finish again.
    if (!LocalPlayer->Alive()) return LocalPlayer->SetCrossedFinishLine(false);
    // Repeats the report until it is counted: the device that runs the match may leave at this moment.
    if (LocalPlayer->CrossedFinishLine()) OnPlayerCrossedFinishLine();
    const bool watched = RedLightEnabled() && !LocalPlayer->CrossedFinishLine();
    watched ? LocalPlayer->StartTrackMovement() : LocalPlayer->StopTrackMovement();
    if (LocalPlayer->Moved()) Shoot();
}

void SquidGameHandler_GreenRedLightRoom::BindLocalPlayer(NetPlayer& own) {
    if (LocalPlayer && &LocalPlayer->gameObject == &own.gameObject) return;
    auto* known = own.GetComponent<GreenRedLightPlayer>();
    LocalPlayer = known ? *known : own.gameObject.AddComponent<GreenRedLightPlayer>();
}

// Kills the local player, once for each body. KillInstant() refuses as long as a player who has just appeared can't be
// hurt.
void SquidGameHandler_GreenRedLightRoom::Shoot() {
    auto* health = LocalPlayer->GetComponent<TarnwickOnline::bl_PlayerHealthManager>();
    if (lastShot == LocalPlayer || !health || !health->KillInstant("the owl")) return;
    lastShot = LocalPlayer;
    View().Call(&SquidGameHandler_GreenRedLightRoom::PlaySoundOnShotRPC, Target::All);
}

void SquidGameHandler_GreenRedLightRoom::OnPlayerCrossedFinishLine() {
    if (HasFinished(Realtime().Me().Number()) || Time().RealNow() < nextReport) return;
    nextReport = Time().RealNow() + 1;
    View().Call(&SquidGameHandler_GreenRedLightRoom::OnPlayerCrossedFinishLineRPC, Target::All);
}

void SquidGameHandler_GreenRedLightRoom::OnPlayerCrossedFinishLineRPC(const CallInfo& info) {
    if (!DecidesHere() || HasFinished(info.sender)) return;
    finished.Add(info.sender);
    EndIfNobodyRuns();
}

Routine SquidGameHandler_GreenRedLightRoom::PutToolsAway() {
    while (!NetPlayer::Instance()) co_await NextFrame();  // a player who has just joined has no body yet
    co_await Seconds(0.5f);
    if (NetPlayer* own = NetPlayer::Instance(); own && !Is(State::Break)) own->Take(HandTool::Melee);
}

// Makes the player get out of a vehicle before he is moved to the start; otherwise he would end up beside the vehicle.
// A guided missile flies on without him.
Routine SquidGameHandler_GreenRedLightRoom::BeginAnew() {
    if (LocalPlayer) LocalPlayer->SetCrossedFinishLine(false);
    if (const auto panel = MainKelvaryPanel::Instance()) panel->Hide();
    ViewController* view = ViewController::Instance();
    if (view) view->ActivateCharacter(false);
    for (int frame = 0; frame < 60 && ViewController::Instance() && ViewController::Instance()->vehicle; ++frame)
        co_await NextFrame();
    const auto places = TarnwickOnline::bl_SpawnPointManager::Instance();
    if (NetPlayer* own = NetPlayer::Instance(); own && places) {
        Vector3 start;
        Quaternion unused;
        places->GetPlayerSpawnPosition(start, unused);
        own->MoveTo(start);
        own->LookAlong({});
    }
    // Friends who drive this player's vehicles need a moment to get out: the server takes no vehicle from its driver.
    co_await Seconds(1);
    if (auto* eraser = FindComponent<EraseMapButton>(true)) eraser->EraseInstant();
    // The eraser spares the construction kit, whose walls would bar the next run.
    for (auto* part : FindComponents<BrevaltCOnline::BuildingPart>())
        if (IsShared(part->gameObject) && DecidesFor(part->gameObject)) Remove(part->gameObject);
}

}  // namespace game
