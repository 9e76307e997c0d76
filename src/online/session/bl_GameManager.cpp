#include "online/session/bl_GameManager.h"

#include <algorithm>

#include "core/ShownName.h"
#include "engine/base/Clock.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/data/Preferences.h"
#include "engine/net/RealtimeClient.h"
#include "modes/RoomModeRules.h"
#include "modes/roleplay/RPStartWindow.h"
#include "online/lobby/Leaderboard.h"
#include "online/lobby/LobbyHost.h"
#include "online/lobby/TeamSelector.h"
#include "online/session/IGameMode.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_OverridePlayerPrefab.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/bl_PlayerSettings.h"
#include "online/session/bl_RoomCamera.h"
#include "online/session/bl_SpawnPointManager.h"
#include "online/session/chat/bl_RoomChat.h"
#include "online/session/match/bl_AIMananger.h"
#include "online/session/match/bl_MatchTimeManager.h"
#include "player/CrosshairController.h"
#include "player/InCarButton.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"

namespace game::TarnwickOnline {

MethodTable bl_GameManager::Methods() {
    return Component::Methods().With({{"RPCMatchState", &bl_GameManager::RPCMatchState, Caller::Host}});
}

void bl_GameManager::Wake() {
    LocalActor.Name = Realtime().Me().Nickname();
    startPlayTime = Time().Now();
    bl_EventHandler::onRemoteActorChange->Add(*this, &bl_GameManager::RegisterZarvekPlayer);
    game::LocalPlayer::OnRespawnAsked->Add(*this, &bl_GameManager::ForceRespawnPlayer);
    Realtime().Receive(PropertiesKeys::KickPlayerEvent, Caller::Host, *this, &bl_GameManager::OnKick);
    Realtime().Receive(PropertiesKeys::LobbyHostLeavesEvent, Caller::Anybody, *this,
                       &bl_GameManager::OnLobbyHostLeaves);
}

void bl_GameManager::Start() { StartRoutine(EnterGame()); }

// --- This device's player ---

// Whether the results of a finished round are on the screen, which leads into the next round.
static bool IsRoundOver() {
    const auto board = Leaderboard::Instance();
    return board && board->IsFinished();
}

// Waits until the players who came earlier stand here: otherwise the new body could begin inside one of them.
Routine bl_GameManager::EnterGame() {
    do co_await NextFrame();
    while (Realtime().IsQueuePaused());
    co_await NextFrame();
    if (LocalPlayer) co_return;
    if (const auto teams = TeamSelector::Instance(); teams && IsRoomOf(GameMode::Shooter5x5)) {
        SetLocalPlayerToTeam(Team::None);  // a team from another room does not count
        teams->Show();                     // the player enters the game when he has chosen a team
        if (IsRoundOver()) teams->Hide();
    } else if (!RPStartWindow::Instance()) {  // there the player chooses a profession first
        SpawnPlayer(Team::None);
    }
}

bool bl_GameManager::SpawnPlayer(Team playerTeam) {
    if (IsLocalWaitingForSpawn || !isRoomReady()) return false;
    if (LocalPlayer) Realtime().DestroyForAll(*LocalPlayer);
    if (GameFinish) {
        if (auto camera = bl_RoomCamera::Instance()) camera->SetActive(false);
        return false;
    }
    SetLocalPlayerToTeam(playerTeam);
    return SpawnPlayerModel(playerTeam);
}

bool bl_GameManager::SpawnPlayerModel(Team team) {
    Vector3 position;
    Quaternion rotation;
    if (const auto places = bl_SpawnPointManager::Instance()) places->GetPlayerSpawnPosition(position, rotation);
    GameObject* body = Realtime().Instantiate(bl_OverridePlayerPrefab::GetPlayerForTeam(team), position, rotation,
                                              {team, Realtime().ServerTime()});  // see bl_PlayerHealthManager::Wake
    if (!body) return false;
    LocalPlayer = Ref<GameObject>(body);
    LocalPlayerReferences = Ref<bl_PlayerReferences>(body->GetComponent<bl_PlayerReferences>());
    LocalActor = ZarvekPlayer::BuildFromView(*body->GetComponent<NetworkView>());
    if (const auto* settings = body->GetComponent<bl_PlayerSettings>())
        LocalActor.AimPosition = settings->AimPositionReference;
    if (auto camera = bl_RoomCamera::Instance()) camera->SetActive(false);
    // The crosshair is hidden if the last body was climbing.
    if (auto* crosshair = CrosshairController::Instance()) crosshair->Show();
    bl_EventHandler::onLocalPlayerSpawn->Raise();
    return true;
}

void bl_GameManager::RespawnLocalPlayerAfter() {
    if (auto camera = bl_RoomCamera::Instance()) {
        if (LocalPlayer) camera->LookDownAt(LocalPlayer->GetTransform().Position());
        camera->SetActive(true);
    }
    if (const auto hud = MainUIManager::Instance()) {
        if (hud->inCarButton) hud->inCarButton->Deactivate();
        if (!IsRoundOver()) hud->SetActiveDeathScreen(true);
    }
}

void bl_GameManager::ForceRespawnPlayer() {
    SpawnPlayer(myTeam());
    if (const auto hud = MainUIManager::Instance()) hud->SetActiveDeathScreen(false);
}

bool bl_GameManager::SpawnPlayerIfAlreadyInstanced() { return LocalPlayer && SpawnPlayer(myTeam()); }

void bl_GameManager::SetLocalPlayerToTeam(Team team) {
    LocalActor.Team = team;
    bl_Extensions::SetPlayerTeam(Realtime().Me(), team);
}

void bl_GameManager::DestroyPlayer(bool ActiveCamera) {
    if (LocalPlayer) Realtime().DestroyForAll(*LocalPlayer);
    if (auto camera = bl_RoomCamera::Instance()) camera->SetActive(ActiveCamera);
}

bool bl_GameManager::Suicide(bool increaseWarnings) {
    auto* health = LocalPlayer ? LocalPlayer->GetComponent<bl_PlayerHealthManager>() : nullptr;
    if (!isRoomReady() || !health || !health->Suicide()) return false;
    if (increaseWarnings) ++SuicideCount;
    if (SuicideCount > bl_GameData::Instance().maxSuicideAttempts) NetCore::Instance()->ExitOnlineSessionToMainMenu();
    return true;
}

float bl_GameManager::PlayedTime() const { return float(Time().Now() - startPlayTime); }

// --- All participants ---

// A respawn replaces the record of the old body.
void bl_GameManager::RegisterZarvekPlayer(const ZarvekPlayer& actor) {
    std::erase_if(OthersActorsInScene,
                  [&](const auto& known) { return !known.Actor || known.ActorNumber() == actor.ActorNumber(); });
    OthersActorsInScene.push_back(actor);
}

const ZarvekPlayer* bl_GameManager::GetZarvekActor(int viewId) const {
    if (viewId > 0 && LocalActor.ActorViewID() == viewId) return &LocalActor;
    const auto found = std::ranges::find(OthersActorsInScene, viewId, &ZarvekPlayer::ActorViewID);
    return viewId <= 0 || found == OthersActorsInScene.end() ? nullptr : &*found;
}

const ZarvekPlayer* bl_GameManager::FindActor(const Player& player) const {
    if (player.IsMe()) return &LocalActor;
    const auto found = std::ranges::find(OthersActorsInScene, player.Number(), &ZarvekPlayer::ActorNumber);
    return found == OthersActorsInScene.end() ? nullptr : &*found;
}

void bl_GameManager::MarkDead(const NetworkView& body) {
    if (LocalActor.ActorView.Get() == &body) LocalActor.isAlive = false;
    for (ZarvekPlayer& other : OthersActorsInScene)
        if (other.ActorView.Get() == &body) other.isAlive = false;
}

std::vector<const ZarvekPlayer*> bl_GameManager::GetZarvekPlayerInTeam(Team team) const {
    std::vector<const ZarvekPlayer*> found;
    if (LocalActor.Team == team) found.push_back(&LocalActor);
    for (const ZarvekPlayer& other : OthersActorsInScene)
        if (other.Team == team) found.push_back(&other);
    return found;
}

std::vector<const ZarvekPlayer*> bl_GameManager::GetNonTeamMatePlayers() const {
    std::vector<const ZarvekPlayer*> found;
    for (const ZarvekPlayer& other : OthersActorsInScene)
        if (other.Team != LocalActor.Team || isOneTeamMode()) found.push_back(&other);
    return found;
}

// --- The match ---

void bl_GameManager::SetGameState(MatchState state) {
    if (Realtime().IsHost()) View().Call(&bl_GameManager::RPCMatchState, Target::All.LatestOnly(), state);
}

void bl_GameManager::RPCMatchState(MatchState state) {
    if (NameOf(state).empty() || state == matchState) return;
    matchState = state;
    bl_EventHandler::onMatchStateChanged->Raise(state);
}

bool bl_GameManager::HasPlayersToStart() const {
    const Room* room = Realtime().CurrentRoom();
    const auto hasSome = [](Team team) {
        return !bl_Extensions::GetPlayersInTeam(team).empty() || !bl_AIMananger::GetAllBotsInTeam(team).empty();
    };
    return room && room->PlayerCount() >= WaitingPlayersAmount &&
           (isOneTeamMode() || (hasSome(Team::Team1) && hasSome(Team::Team2)));
}

bool bl_GameManager::WaitForPlayers(int MinPlayers) {
    WaitingPlayersAmount = MinPlayers;
    if (MinPlayers < 2 || !HasPlayersToStart()) {
        SetGameState(MatchState::Waiting);
        return true;
    }
    if (!isOneTeamMode()) onAllPlayersRequiredIn();
    return false;
}

// Begins a match that has waited for players.
void bl_GameManager::CheckPlayersInMatch() {
    const auto clock = bl_MatchTimeManager::Instance();
    if (clock && clock->TimeState() == RoomTimeState::Waiting && Realtime().IsHost() && HasPlayersToStart())
        clock->InitAfterWaiting();
}

void bl_GameManager::OnPlayerProperties(Player&, const ValueTable& changed) {
    if (changed.Has(PropertiesKeys::TeamKey)) CheckPlayersInMatch();
}

bool bl_GameManager::IsGameMode(GameModeSettings::GameMode mode, IGameMode& logic) {
    if (mode != GetGameMode()) return false;
    if (GameModeLogic) {
        Log::Error("A GameMode has been assigned before, only 1 game mode can be assigned per match.");
        return false;
    }
    GameModeLogic = Ref<IGameMode>(logic);
    return true;
}

void bl_GameManager::SetPoint(int points, GameModeSettings::GameMode mode, Team team) {
    if (GameModeLogic && mode == GetGameMode()) GameModeLogic->OnLocalPoint(points, team);
}

void bl_GameManager::OnLocalPlayerKill() {
    if (GameModeLogic) GameModeLogic->OnLocalPlayerKill();
}

void bl_GameManager::OnGameTimeFinish(bool gameOver) {
    if (GameModeLogic) GameModeLogic->OnFinishTime(gameOver);
    SetGameState(MatchState::Finishing);
}

// --- Players come and leave ---

void bl_GameManager::OnPlayerEntered(Player& newcomer) {
    Log::Info("Player connected: " + newcomer.Nickname());
    // Done here, as the body of this device's player may be switched off in a vehicle, and would hear nothing.
    if (auto* health = LocalPlayer ? LocalPlayer->GetComponent<bl_PlayerHealthManager>() : nullptr)
        health->TellNewcomer(newcomer);
    if (GameModeLogic) GameModeLogic->OnOtherPlayerEnter(newcomer);
}

void bl_GameManager::OnPlayerLeft(Player& leaver) {
    Log::Info("Player disconnected: " + leaver.Nickname());
    std::erase_if(OthersActorsInScene, [&](const auto& known) { return known.ActorNumber() == leaver.Number(); });
    if (GameModeLogic) GameModeLogic->OnOtherPlayerLeave(leaver);
}

void bl_GameManager::OnKick(const RoomEvent&) {
    Preferences().SetInt(PropertiesKeys::KickKey, 1);
    NetCore::Instance()->ExitOnlineSessionToMainMenu("The other players have voted you out.");
}

void bl_GameManager::OnHostSwitched(Player& host) {
    Log::Info("The old masterclient left, we have a new masterclient: " + host.Nickname());
    if (const auto chat = bl_RoomChat::Instance())
        chat->SetChatLocally("We have a new MasterClient: " + ShownName(host));
}

void bl_GameManager::OnLobbyHostLeaves(const RoomEvent& event) {
    const Player* sender = Realtime().CurrentRoom()->Find(event.sender);
    if (!sender || !IsLobbyHost(*sender)) return;
    Log::Info("Multiplayer lobby host left the active game. Returning all clients to the main menu.");
    NetCore::Instance()->ExitOnlineSessionToMainMenu("The host has left.");
}

}  // namespace game::TarnwickOnline
