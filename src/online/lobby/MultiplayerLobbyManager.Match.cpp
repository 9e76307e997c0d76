#include <algorithm>

#include "boot/ScenesBundlesLoader.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "modes/arena/SoccerMatchManager.h"
#include "modes/roleplay/MultiplayerLobbyRolePlay.h"
#include "online/lobby/Configuration.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyManager.h"
#include "online/lobby/MultiplayerLobbyMapSelector.h"
#include "online/lobby/MultiplayerLobbyPlayerPropertyUtility.h"
#include "online/lobby/MultiplayerLobbyPresentation.h"
#include "online/lobby/MultiplayerLobbyRealtimeUtility.h"
#include "online/session/NetCore.h"
#include "online/session/RoomDoor.h"
#include "player/DeathScreenMain.h"

// How a lobby becomes a match: all players are ready, the host starts it, and each device loads the map by itself.
namespace game::TarnwickOnline {

using Keys = MultiplayerLobbyConstants;
using Reader = MultiplayerLobbyPlayerPropertyUtility;

// --- Ready ---

void MultiplayerLobbyManager::ToggleLocalPlayerReadyState() {
    SetLocalPlayerReadyState(!Reader::IsPlayerReady(Realtime().Me()));
}

void MultiplayerLobbyManager::SetLocalPlayerReadyState(bool isReady) {
    if (!_isInLobby || _gameStartRequested) return;
    Realtime().Me().Set(Keys::ReadyStatePlayerPropertyKey, isReady);
    RefreshRoomUi();
    TryAutoStartGameWhenAllPlayersReady();
}

bool MultiplayerLobbyManager::AreAllPlayersReady() const {
    const Room* room = Realtime().CurrentRoom();
    return room &&
           std::ranges::all_of(room->Players(), [](const Player* each) { return Reader::IsPlayerReady(*each); });
}

void MultiplayerLobbyManager::TryAutoStartGameWhenAllPlayersReady() {
    if (!_isInLobby || _gameStartRequested || !Realtime().IsHost() || !AreAllPlayersReady())
        _autoStart.Stop();
    else if (!_autoStart.IsRunning())
        _autoStart = StartRoutine(StartWhenDelayElapsed());
}

Routine MultiplayerLobbyManager::StartWhenDelayElapsed() {
    co_await Seconds(_config.ReadyToStartDelaySeconds());
    TryStartGame();
}

void MultiplayerLobbyManager::TryStartGame() {
    const std::string map = MultiplayerLobbyMapSelector::ResolveSelectedMapId();
    // The room gets the host's last choice only when the server has answered. OnRoomProperties then tries again.
    if (map != NetCore::LastSelectedRoom().MapName) return;
    if (MultiplayerLobbyRolePlay::IsRolePlayMap(map))
        _rolePlay->StartRoutine(_rolePlay->TryStartRolePlayGameAfterPlotAreaValidation(map));
    else
        StartMultiplayerGame(map);
}

// --- The start ---

void MultiplayerLobbyManager::BlockStart(const std::string& why) {
    SetLocalPlayerReadyState(false);
    ShowProblem(why);
}

void MultiplayerLobbyManager::StartMultiplayerGame(const std::string& mapId) {
    if (const std::string why = WhyNotPlayable(mapId); !why.empty()) return BlockStart(why);
    if (!Realtime().RaiseEvent(Keys::StartGameEventCode, mapId)) {
        Log::Warning("Multiplayer lobby failed to broadcast the start game event.");
        return BlockStart("The match could not be started.");
    }
    Room& room = *Realtime().CurrentRoom();
    ApplyCurrentSelectedMapRoomCapacity(mapId);
    room.Set(Keys::GameStartedRoomPropertyKey, true);  // players who come from now on join the match at once
    LoadMultiplayerGameScene(mapId);
    // The host may have tapped another map in the last moment. The others know that already; his own game hears of it
    // from the server, so it goes on listening while the match is being prepared.
    Realtime().SetQueuePaused(false);
}

void MultiplayerLobbyManager::OnStartGame(const RoomEvent& event) {
    if (!_isInLobby) return;
    const std::string map = event.data.To<std::string>().value_or("");
    LoadMultiplayerGameScene(map.empty() ? MultiplayerLobbyMapSelector::ResolveSelectedMapId() : map);
}

bool MultiplayerLobbyManager::IsActiveMultiplayerGameRoom() const {
    const Room* room = Realtime().CurrentRoom();
    return room && MultiplayerLobbyRealtimeUtility::TryConvertToBool(room->Get<Value>(Keys::GameStartedRoomPropertyKey))
                       .value_or(false);
}

bool MultiplayerLobbyManager::FetchMap(const std::string& mapId) {
    ScenesBundlesLoader* packs = ScenesBundlesLoader::Instance();
    std::string pack;
    if (!packs || !packs->IsSceneIsBundle(mapId, pack) || packs->IsBundleDownloaded(pack)) return true;
    packs->StartDownloading();
    return false;
}

// Returns the reason why a map cannot be played, or an empty text. The host of a room may have named any scene.
std::string MultiplayerLobbyManager::WhyNotPlayable(const std::string& mapId) {
    const std::string scene = Configuration::Data().GetMapInfo(mapId).Id;
    if (scene.empty()) return "This game does not have the map of that room.";
    return FetchMap(scene) ? "" : "The map is still being downloaded.\nTry again in a minute!";
}

void MultiplayerLobbyManager::LoadMultiplayerGameScene(const std::string& mapId) {
    if (_gameStartRequested) return;
    ConfigureNetCoreLobbyRoomContext(Realtime().CurrentRoom()->Name(), mapId);
    const std::string& map = NetCore::LastSelectedRoom().MapName;  // the map that the room names, if it names one
    if (const std::string why = WhyNotPlayable(map); !why.empty()) return LeaveRoomBecause(why);
    SendMultiplayerStartAnalytics(map);
    SoccerMatchManager::EnsureLocalSoccerTeamAssigned();
    _autoStart.Stop();
    _gameStartRequested = true;
    Realtime().DestroyObjectsOf(Realtime().Me().Number());  // the avatar on the lobby's stage
    Realtime().SendNow();
    Realtime().SetQueuePaused(true);  // until the match is loaded
    if (_presentation) {
        _presentation->ShowLoadingScreen();
        _presentation->HideLobbyPresentation();
    }
    for (const Ref<GameObject>& window : {_lobbyStartWindow, _lobbyRoomWindow, _inputPanel})
        if (window) window->SetActive(false);
    DeathScreenMain::CloseWindows();  // the host may just be asked whether he wants to leave
    _loading = StartRoutine(LoadMultiplayerGameSceneWithDelay());
}

Routine MultiplayerLobbyManager::LoadMultiplayerGameSceneWithDelay() {
    constexpr float delay = 1.5f;  // real seconds, in which the start reaches everybody
    // At once: players who enter a moment later ask the room whether their plots are free.
    co_await _rolePlay->PrepareRolePlayPlayerProperties(MultiplayerLobbyMapSelector::ResolveSelectedMapId(), -1);
    co_await RealSeconds(delay);
    Realtime().SetQueuePaused(true);
    RoomDoor::OpenMap();
}

void MultiplayerLobbyManager::SendMultiplayerStartAnalytics(const std::string& mapId) {
    const ServerRoomInfo& room = NetCore::LastSelectedRoom();
    AnalticsManager::MultiplayerGameStart(room.Mode, NetCore::LastSelectedRoomWay(), room.CurrentUsersCount,
                                          room.IsPrivate, room.Name,
                                          NameOf(Configuration::Data().GetMapInfo(mapId).Type));
}

}  // namespace game::TarnwickOnline
