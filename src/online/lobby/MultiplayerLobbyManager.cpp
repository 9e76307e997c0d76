#include "online/lobby/MultiplayerLobbyManager.h"

#include <algorithm>

#include "core/Saves.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "modes/arena/SoccerMatchManager.h"
#include "modes/roleplay/MultiplayerLobbyRolePlay.h"
#include "online/lobby/LobbyHost.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyInviteCodeUtility.h"
#include "online/lobby/MultiplayerLobbyMapSelector.h"
#include "online/lobby/MultiplayerLobbyPlayerPropertyUtility.h"
#include "online/lobby/MultiplayerLobbyPresentation.h"
#include "online/lobby/MultiplayerLobbyRealtimeUtility.h"
#include "online/lobby/MultiplayerLobbySceneUi.h"
#include "online/lobby/MultiplayerLobbySkinSelectionUtility.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/session/NetCore.h"
#include "online/session/PropertiesKeys.h"
#include "player/DeathScreenMain.h"
#include "services/AdsManager.h"

// The lobby's windows, and the players in it. How a player gets into a room is in MultiplayerLobbyManager.Rooms.cpp,
// how the match begins in MultiplayerLobbyManager.Match.cpp.
namespace game::TarnwickOnline {

using Keys = MultiplayerLobbyConstants;
using Codes = MultiplayerLobbyInviteCodeUtility;

void MultiplayerLobbyManager::AwakeSingleton() {
    _presentation = GetComponent<MultiplayerLobbyPresentation>();
    _rolePlay = gameObject.AddComponent<MultiplayerLobbyRolePlay>();
    _joinCodeInputState = MultiplayerLobbyJoinCodeInputState(_joinCodeText);
    _slotService._maxRoomPlayers = _maxRoomPlayers;
    _slotService._playerSpawnPoints = _playerSpawnPoints;
    _slotService._playerNamePlateConfig = _playerNamePlateConfig;
    _slotService._hostPreviewRotationOffset = _hostPreviewRotationOffset;
    _windowStateController._lobbyStartWindow = _lobbyStartWindow;
    _windowStateController._lobbyRoomWindow = _lobbyRoomWindow;
    _windowStateController._inputPanel = _inputPanel;
    if (_sceneUi) _sceneUi->Bind(*this);
    Realtime().Receive(Keys::StartGameEventCode, Caller::Host, *this, &MultiplayerLobbyManager::OnStartGame);
}

void MultiplayerLobbyManager::Start() {
    if (!Realtime().InRoom()) Realtime().Me().SetNickname(PellionCOnline::Saves::Saves::Current().Nickname);
    OpenStartWindowWithoutRoom();
    ApplyWindowState(_defaultWindow);
    if (Realtime().InRoom())
        HandleJoinedRoomState();
    else if (!Realtime().LeaveLobby())  // after a match the player is still in it, but rooms are only told on entry
        GoOn();
}

// --- Windows ---

void MultiplayerLobbyManager::ApplyWindowState(LobbyWindowType window) {
    _windowStateController.ApplyWindowState(window);
    if (!_presentation) return;
    _presentation->HideWrongCodePopup();
    _presentation->ApplyWindow(window);
}

void MultiplayerLobbyManager::OpenStartWindowWithoutRoom() {
    Realtime().SetQueuePaused(false);  // the queue is paused while a match is loading
    _autoStart.Stop();
    _loading.Stop();
    _gameStartRequested = _isInLobby = false;
    Codes::ClearCurrentInviteCode();
    SetJoinCodeInput("");
    if (_presentation) {
        _presentation->HideLoadingScreen();
        _presentation->CleanupLobbyPlayerObjects();
    }
    ApplyWindowState(LobbyWindowType::Start);
    if (_presentation && _presentation->_spawnHostPreviewOnStart) _presentation->ShowHostPreview();
    RefreshRoomUi();
    RefreshPublicRoomsUi();
}

void MultiplayerLobbyManager::JoinRoom() {
    if (_isInLobby) return ApplyWindowState(LobbyWindowType::Room);
    WantNothing();
    SetJoinCodeInput("");
    ApplyWindowState(LobbyWindowType::JoinRoom);
}

void MultiplayerLobbyManager::Back() {
    if (_windowStateController.InputPanelOpened()) {
        WantNothing();
        ApplyWindowState(_windowStateController.GetWindowToReturnFromJoinRoom());
    } else if (_isInLobby || CurrentWindow() == LobbyWindowType::Room) {
        LeaveRoomAndReturnToStartWindow();
    } else {
        LoadMainMenuScene();
    }
}

void MultiplayerLobbyManager::LeaveRoomAndReturnToStartWindow() {
    WantNothing();
    if (_isInLobby)
        LeaveCurrentLobbyRoom();
    else
        OpenStartWindowWithoutRoom();
}

void MultiplayerLobbyManager::LoadMainMenuScene() {
    WantNothing();
    NetCore* core = NetCore::Instance();
    if (!core) return;
    SetEnabled(false);  // otherwise the next report of the service would connect the player again
    core->ExitOnlineSessionToMainMenu();
}

void MultiplayerLobbyManager::ShowProblem(const std::string& text) {
    Log::Warning("[MultLobby] " + text);
    if (_presentation) _presentation->ShowWrongCodePopup(text);
}

void MultiplayerLobbyManager::CloseWrongCodePopup() {
    if (_presentation) _presentation->HideWrongCodePopup();
    SetJoinCodeInput("");
}

void MultiplayerLobbyManager::RefreshRoomUi() {
    if (_inviteCodeText) _inviteCodeText->SetText(Codes::CurrentInviteCode());
    if (!_sceneUi) return;
    _sceneUi->RefreshRoomState(_isInLobby, MultiplayerLobbyPlayerPropertyUtility::IsPlayerReady(Realtime().Me()));
    _sceneUi->RefreshRoomPrivacy(IsCurrentRoomPrivate());
    if (_sceneUi->_othersText) _sceneUi->_othersText->SetText(PlayersBesideTheStage());
}

// The match waits for these players, too, so the others have to see who is ready.
std::string MultiplayerLobbyManager::PlayersBesideTheStage() const {
    using Reader = MultiplayerLobbyPlayerPropertyUtility;
    const Room* room = Realtime().CurrentRoom();
    std::string names;
    if (!room || room->PlayerCount() <= Keys::MaxSupportedLobbySlots) return names;
    for (const Player* player : room->Players()) {
        if (_slotService.TryGetPlayerSlot(*player)) continue;
        names += (names.empty() ? "Also here:\n" : "\n") + Reader::GetPlayerDisplayName(*player);
        if (Reader::IsPlayerReady(*player)) names += " ✔";
    }
    return names;
}

void MultiplayerLobbyManager::RefreshPublicRoomsUi() {
    if (_sceneUi) _sceneUi->RedrawPublicRooms(_publicRooms.Maps());
}

// --- In a lobby ---

void MultiplayerLobbyManager::HandleJoinedRoomState() {
    const Room& room = *Realtime().CurrentRoom();
    _isInLobby = true;
    _gameStartRequested = false;
    Codes::TrySetCurrentInviteCode(room.Name());
    AdsManager::ResetLocalOnlineAdWatchState();
    if (IsActiveMultiplayerGameRoom())
        return LoadMultiplayerGameScene(MultiplayerLobbyMapSelector::ResolveSelectedMapId());
    ApplyWindowState(LobbyWindowType::Room);
    ConfigureNetCoreLobbyRoomContext(room.Name(), MultiplayerLobbyMapSelector::ResolveSelectedMapId());
    if (_mapSelector) _mapSelector->RefreshAll();
    LookAfterPlayers();
    if (_presentation) _presentation->TrySpawnOrMoveLocalLobbyPlayer();
}

// Resets the player's own properties, which he keeps from one room to the next.
void MultiplayerLobbyManager::PrepareLocalPlayer() {
    ValueTable properties = MultiplayerLobbySkinSelectionUtility::BuildSavedSkinProperties();
    properties.Set(Keys::LobbySlotPropertyKey, Keys::InvalidLobbySlot);
    properties.Set(Keys::ReadyStatePlayerPropertyKey, false);
    properties.Set(Keys::RolePlayPlotAreaPlayerPropertyKey, -1);
    properties.Set(Keys::RolePlayPlotAreaReportIdPlayerPropertyKey, -1);
    properties.Set(PropertiesKeys::IsWatchingAd, false);
    properties.Set(PropertiesKeys::IsSuspended, false);
    Realtime().Me().SetProperties(properties);
}

void MultiplayerLobbyManager::LookAfterPlayers() {
    if (!_isInLobby || _gameStartRequested) return;
    _slotService.EnsureSlotsAssigned();
    RefreshRoomUi();
    TryAutoStartGameWhenAllPlayersReady();
}

void MultiplayerLobbyManager::OnPlayerEntered(Player&) { LookAfterPlayers(); }

void MultiplayerLobbyManager::OnHostSwitched(Player&) {
    if (!HasLobbyHostLeft()) return LookAfterPlayers();
    Log::Info("Multiplayer lobby host left the room. Returning all players to the start state.");
    LeaveRoomBecause("The host has left.");
}

void MultiplayerLobbyManager::OnPlayerLeft(Player& player) {
    if (!_isInLobby) return;
    if (Realtime().IsHost()) Realtime().DestroyObjectsOf(player.Number());
    OnHostSwitched(player);
    if (!Realtime().IsHost() || _gameStartRequested) return;
    // The one who opened the lobby is its host again if he came back before his former connection ended.
    for (const Player* each : Realtime().CurrentRoom()->Players())
        if (IsLobbyHost(*each)) Realtime().CurrentRoom()->SetHost(*each);
}

void MultiplayerLobbyManager::OnPlayerProperties(Player& player, const ValueTable& changed) {
    const bool isOfSlot = changed.Has(Keys::LobbySlotPropertyKey);
    if (_isInLobby && player.IsMe() && Realtime().IsHost() && changed.Has(Player::nicknameKey))
        Realtime().CurrentRoom()->SetProperties({{Keys::HostDisplayNameRoomPropertyKey, HostDisplayName()}});
    if (!_isInLobby || _gameStartRequested || !(isOfSlot || changed.Has(Keys::ReadyStatePlayerPropertyKey))) return;
    if (isOfSlot && player.IsMe() && _presentation) _presentation->TrySpawnOrMoveLocalLobbyPlayer();
    LookAfterPlayers();
}

void MultiplayerLobbyManager::OnRoomProperties(const ValueTable& changed) {
    if (!_isInLobby) return;
    if (_gameStartRequested) {
        // The host has now heard of his last tap. All further messages wait until his map is loaded, as friends who are
        // faster already send their bodies.
        if (IsActiveMultiplayerGameRoom()) Realtime().SetQueuePaused(true);
        return;
    }
    SoccerMatchManager::EnsureLocalSoccerTeamAssigned();
    const std::string map = MultiplayerLobbyMapSelector::ResolveSelectedMapId();
    if (changed.Has(Keys::SelectedMapRoomPropertyKey)) {
        ConfigureNetCoreLobbyRoomContext(Realtime().CurrentRoom()->Name(), map);
        TryAutoStartGameWhenAllPlayersReady();  // the start may have waited for the plots of the map before
    }
    RefreshRoomUi();
    if (IsActiveMultiplayerGameRoom()) LoadMultiplayerGameScene(map);
}

void MultiplayerLobbyManager::LeaveRoomBecause(const std::string& why) {
    if (!_isInLobby) return;
    _whyLeft = why;
    LeaveCurrentLobbyRoom();
}

void MultiplayerLobbyManager::LeaveCurrentLobbyRoom() {
    _autoStart.Stop();
    Realtime().DestroyObjectsOf(Realtime().Me().Number());
    Realtime().SendNow();
    Realtime().LeaveRoom();
}

void MultiplayerLobbyManager::OnLeftRoom() {
    if (_presentation) _presentation->ForgetLocalLobbyPlayer();
    const std::string why = std::exchange(_whyLeft, {});
    if (!std::exchange(_isInLobby, false)) return;  // the player had got into a room that he did not want
    PrepareLocalPlayer();
    OpenStartWindowWithoutRoom();
    DeathScreenMain::CloseWindows();  // a host who has lost the connection may just be asked whether he wants to leave
    // Lets the player type the code of another friend.
    if (why == MultiplayerLobbyRolePlay::RolePlayPlotConflictPopupMessage) JoinRoom();
    if (!why.empty()) ShowProblem(why);
}

// --- The room as others see it ---

bool MultiplayerLobbyManager::IsCurrentRoomPrivate() const {
    const Room* room = Realtime().CurrentRoom();
    if (!room) return _wish.kind != Wish::PlayPublicMap;
    return MultiplayerLobbyRealtimeUtility::TryConvertToBool(room->Get<Value>(Keys::IsPrivateRoomPropertyKey))
        .value_or(!room->IsVisible());
}

bool MultiplayerLobbyManager::CanChangeRoomPrivacy() const {
    return !Realtime().InRoom() || (Realtime().IsHost() && !_gameStartRequested && !IsActiveMultiplayerGameRoom());
}

void MultiplayerLobbyManager::SetRoomPrivate(bool) {
    Room* room = Realtime().CurrentRoom();
    if (!room || !CanChangeRoomPrivacy()) return;
    room->SetVisible(false);
    room->SetProperties({{Keys::IsPrivateRoomPropertyKey, true}});
    NetCore::LastSelectedRoom().IsPrivate = true;
    RefreshRoomUi();
}

int MultiplayerLobbyManager::GetLobbyRoomMaxPlayersForMap(const std::string& mapId) const {
    const Room* room = Realtime().CurrentRoom();
    const int fallback = std::max(room ? room->PlayerCount() : 0, _maxRoomPlayers);
    return std::min(MultiplayerRoomPlayerLimits::GetMaxUsersCount(GameMode::KelvaryMod, mapId, fallback), 255);
}

void MultiplayerLobbyManager::ApplyCurrentSelectedMapRoomCapacity(const std::string& mapId) {
    Room* room = Realtime().CurrentRoom();
    if (room && Realtime().IsHost()) room->SetCapacity(GetLobbyRoomMaxPlayersForMap(mapId));
}

// Remembers the room in NetCore. If the room's own properties name another map, that one replaces `mapId`.
void MultiplayerLobbyManager::ConfigureNetCoreLobbyRoomContext(const std::string& roomName, const std::string& mapId) {
    NetCore::LastSelectedRoom() = {
        .Name = roomName,
        .Mode = MultiplayerRoomPlayerLimits::NormalizeMode(GameMode::KelvaryMod, mapId),
        .MapName = mapId,
        .MaxUsersCount = GetLobbyRoomMaxPlayersForMap(mapId),
        .IsPrivate = IsCurrentRoomPrivate(),
    };
    if (NetCore* core = NetCore::Instance()) core->ApplyCurrentRoomPlayerLimit();
    FetchMap(mapId);
}

}  // namespace game::TarnwickOnline
