#include <algorithm>

#include "core/Format.h"
#include "core/Trimmed.h"
#include "engine/base/Coroutine.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/base/UniqueRandom.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/MultiplayerLobbyRolePlay.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyInviteCodeUtility.h"
#include "online/lobby/MultiplayerLobbyManager.h"
#include "online/lobby/MultiplayerLobbyMapSelector.h"
#include "online/lobby/MultiplayerLobbyPlayerPropertyUtility.h"
#include "online/lobby/MultiplayerLobbyPresentation.h"
#include "online/session/NetCore.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/RealtimeRegionSelector.h"
#include "room_server/LocalServerSearch.h"

// The three ways from the lobby's windows into a room: a new lobby, the lobby of a code, a public room of a map. Each
// is a wish. All reports of the service call GoOn, which takes the next step towards the current wish.
namespace game::TarnwickOnline {

using Keys = MultiplayerLobbyConstants;
using Codes = MultiplayerLobbyInviteCodeUtility;
using Way = AnalticsManager::MultGameStartWay;

// --- Wishes ---

void MultiplayerLobbyManager::CreateRoom() {
    if (Want({.kind = Wish::CreateLobby})) ApplyWindowState(LobbyWindowType::Room);
}

void MultiplayerLobbyManager::ConnectToRoomByCode() {
    const std::string& code = GetJoinCodeInput();
    if (const Room* room = _isInLobby ? Realtime().CurrentRoom() : nullptr) {
        const bool isThisOne = room->Name() == code;
        AnalticsManager::MultiplayerCodeJoin(isThisOne);
        if (isThisOne) HandleJoinedRoomState();
    } else if (Codes::TryGetRegionToken(code)) {
        Want({.kind = Wish::JoinByCode, .code = code});
    } else {
        AnalticsManager::MultiplayerCodeJoin(false);
        ShowProblem(MultiplayerLobbyPresentation::WrongCodePopupDefaultMessage);
    }
}

void MultiplayerLobbyManager::JoinPublicRoom(const MultiplayerLobbyPublicRoomInfo& map) {
    if (IsBlank(map.MapId) || !Want({.kind = Wish::PlayPublicMap, .mapId = map.MapId})) return;
    AnalticsManager::MultiplayerMapSelected(map.MapId);
}

// Replaces the current wish. Returns false if the player is in a room, or about to enter one that he wants. If he is
// about to enter one that he no longer wants, he leaves that first.
bool MultiplayerLobbyManager::Want(Wish next) {
    if (_isInLobby || _answer == Answer::Due) return false;
    WantNothing();
    if (_presentation) _presentation->HideWrongCodePopup();
    PrepareLocalPlayer();
    _wish = std::move(next);
    GoOn();
    return true;
}

void MultiplayerLobbyManager::WantNothing() {
    _wish = {};
    _search.Stop();
    if (_answer != Answer::Due) return;
    _answer = Answer::Unwanted;
    NetCore::Instance()->LeaveNextRoom();
}

void MultiplayerLobbyManager::Fail(const std::string& why) {
    const bool atKeypad = _wish.kind == Wish::JoinByCode;
    if (atKeypad) AnalticsManager::MultiplayerCodeJoin(false);
    WantNothing();
    if (!atKeypad) OpenStartWindowWithoutRoom();
    ShowProblem(why);
}

void MultiplayerLobbyManager::GoOn() {
    if (!EnsureRealtimeConnection() || _answer != Answer::None || _search.IsRunning()) return;
    switch (_wish.kind) {
        case Wish::None: break;
        case Wish::CreateLobby: return TryCreateRoom();
        case Wish::JoinByCode: return TryPendingJoin();
        case Wish::PlayPublicMap: return TryJoinOrCreateDirectPublicMapRoom();
    }
}

// Connects if necessary. Returns false until the master server is reached.
bool MultiplayerLobbyManager::EnsureRealtimeConnection() {
    NetCore* core = NetCore::Instance();
    if (!core) {
        Log::Warning("Multiplayer lobby requires NetCore to be available.");
        return false;
    }
    if (Realtime().InRoom()) return false;
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    if (Realtime().State() == ClientState::Disconnected) core->Connect([] {}, {});
    if (!Realtime().IsOnMaster()) return false;
    Realtime().JoinLobby();
    return true;
}

void MultiplayerLobbyManager::AwaitAnswer(bool accepted) {
    if (accepted) {
        _answer = Answer::Due;
        return;
    }
    Log::Warning(Format("MultiplayerLobbyManager room request rejected locally. State: {0}, Server: {1}, InLobby: {2}",
                        NameOf(Realtime().State()), NameOf(Realtime().Stage()), Realtime().InLobby()));
    Fail("This room cannot be entered.");
}

// Returns false if nobody waits for the answer any more.
bool MultiplayerLobbyManager::TakeAnswer() { return std::exchange(_answer, Answer::None) == Answer::Due; }

// --- What the service reports ---

void MultiplayerLobbyManager::OnConnectedToMaster() {
    _wasConnected = true;
    NetCore* core = NetCore::Instance();
    if (core &&
        std::exchange(core->LastConnectionStatus, NetCore::ConnectionStatus::Ok) == NetCore::ConnectionStatus::Failed)
        // Another server could not be reached, and the player is back on the former one.
        Fail(core->LastConnectionError);
    GoOn();
}

void MultiplayerLobbyManager::OnDisconnected(DisconnectCause cause) {
    _publicRooms.Clear();
    RefreshPublicRoomsUi();
    _answer = Answer::None;
    NetCore* core = NetCore::Instance();
    const bool isOnHisWay = Realtime().State() != ClientState::Disconnected || NetCore::IsLookingForServer();
    if (!core || isOnHisWay || cause == DisconnectCause::OwnWish) return;
    WantNothing();
    OpenStartWindowWithoutRoom();
    core->LastConnectionStatus = NetCore::ConnectionStatus::Ok;
    ShowProblem(core->LastConnectionError);
    // Tries again once; after that, only when the player taps something.
    if (std::exchange(_wasConnected, false)) GoOn();
}

void MultiplayerLobbyManager::OnJoinedLobby() {
    _publicRooms.Clear();
    GoOn();
}

void MultiplayerLobbyManager::OnRoomList(const std::vector<RoomInfo>& entries) {
    _publicRooms.ProcessPublicRoomListUpdate(entries);
    RefreshPublicRoomsUi();
    GoOn();
}

void MultiplayerLobbyManager::OnCreateRoomFailed(int code, const std::string& text) {
    if (!TakeAnswer()) return GoOn();
    Log::Warning(Format("MultiplayerLobbyManager.CreateRoom failed: {0} - {1}", code, text));
    // The server may have sent him into the new room of another player, which has ended or is full by now.
    const bool wasOfAnother = NetCore::LastSelectedRoom().MeetsOthers &&
                              (code == RealtimeError::RoomNotFound || code == RealtimeError::RoomFull);
    if (code == RealtimeError::RoomExists || wasOfAnother)
        TryAnotherRoom();
    else
        Fail(NetCore::TextOf(code, text));
}

void MultiplayerLobbyManager::OnJoinRoomFailed(int code, const std::string& text) {
    if (!TakeAnswer()) return GoOn();
    Log::Warning(Format("MultiplayerLobbyManager.JoinRoom failed: {0} - {1}", code, text));
    if (_wish.kind == Wish::PlayPublicMap)
        TryAnotherRoom();
    else if (code == RealtimeError::RoomNotFound)
        _search = StartRoutine(TryOtherLocalServers());
    else
        Fail(NetCore::TextOf(code, text));
}

void MultiplayerLobbyManager::TryAnotherRoom() {
    _wish.refused.push_back(NetCore::LastSelectedRoom().Name);
    if (_wish.refused.size() < Keys::CreateRoomRetryLimit)
        GoOn();
    else
        Fail("No room could be found.\nTry again!");
}

// Keeps the map that the host has chosen while the room was being made.
void MultiplayerLobbyManager::OnCreatedRoom() {
    if (_wish.kind == Wish::CreateLobby) _wish.mapId = NetCore::LastSelectedRoom().MapName;
}

void MultiplayerLobbyManager::OnJoinedRoom() {
    if (!TakeAnswer() || !Realtime().InRoom()) return;
    if (_wish.kind == Wish::PlayPublicMap) return HandleJoinedDirectPublicMapRoom();
    if (_wish.kind == Wish::JoinByCode) AnalticsManager::MultiplayerCodeJoin(true);
    const std::string map = std::exchange(_wish, {}).mapId;
    HandleJoinedRoomState();
    if (_mapSelector && !map.empty()) _mapSelector->TrySelectMap(map);
}

// --- A new lobby ---

std::string MultiplayerLobbyManager::HostDisplayName() {
    const std::string name = Realtime().Me().Nickname();
    return IsBlank(name) ? "Host" : name;
}

void MultiplayerLobbyManager::TryCreateRoom() {
    if (!Realtime().InLobby()) return;
    const std::string code = Codes::GenerateNextInviteCode();
    const std::string map = MultiplayerLobbyMapSelector::ResolveSelectedMapId();
    NetCore::LastSelectedRoomWay() = Way::Search;
    ConfigureNetCoreLobbyRoomContext(code, map);
    AwaitAnswer(Realtime().CreateRoom({
        .name = code,
        .capacity = GetLobbyRoomMaxPlayersForMap(map),
        .visible = false,
        .properties = {{Keys::HostUserIdRoomPropertyKey,
                        MultiplayerLobbyPlayerPropertyUtility::GetLocalRealtimeUserId()},
                       {Keys::HostDisplayNameRoomPropertyKey, HostDisplayName()},
                       {Keys::InviteCodeRoomPropertyKey, code},
                       {Keys::InviteRegionRoomPropertyKey, Codes::CurrentInviteRegionToken()},
                       {Keys::RoomKindRoomPropertyKey, Keys::LobbyRoomKindValue},
                       {Keys::IsPrivateRoomPropertyKey, true},
                       {Keys::GameStartedRoomPropertyKey, false},
                       {Keys::SelectedMapRoomPropertyKey, map},
                       {PropertiesKeys::SceneNameKey, map},
                       {PropertiesKeys::CustomSceneName, map}},
        .lobbyKeys = Keys::RoomPropertiesVisibleInLobby(),
    }));
}

// --- The lobby of a code ---

void MultiplayerLobbyManager::TryPendingJoin() {
    const std::string region = Codes::TryGetRegionToken(_wish.code).value();
    if (Codes::NormalizeRegionToken(Realtime().CurrentRegion()) != region) {
        if (std::exchange(_wish.regionAsked, true))
            Fail("That region is out of reach.");
        else
            NetCore::Instance()->SwitchRegion(region);
        return;
    }
    if (_wish.regionAsked) RealtimeRegionSelector::SaveSelectedRealtimeCode(region);
    NetCore::LastSelectedRoomWay() = Way::Server;
    ConfigureNetCoreLobbyRoomContext(_wish.code, MultiplayerLobbyMapSelector::ResolveSelectedMapId());
    AwaitAnswer(Realtime().JoinRoom(_wish.code));
}

// Looks for the code on other local servers: two games that start at the same moment may each have started one.
Routine MultiplayerLobbyManager::TryOtherLocalServers() {
    NetCore& core = *NetCore::Instance();
    const std::string region = Realtime().CurrentRegion(), here = Realtime().settings.server;
    _wish.servers.push_back(here);
    if (core.UsesLocalServer()) {
        room_server::LocalServerSearch nearby;
        co_await RealSeconds(nearby.patience);
        for (const std::string& server : nearby.Servers()) {
            if (std::ranges::count(_wish.servers, server) > 0) continue;
            core.Move(region, server);
            co_return;
        }
    }
    const std::string home = _wish.servers.front();
    Fail(MultiplayerLobbyPresentation::WrongCodePopupDefaultMessage);
    if (home != here) core.Move(region, home);
}

// --- A public room of a map ---

void MultiplayerLobbyManager::TryJoinOrCreateDirectPublicMapRoom() {
    if (!_publicRooms.IsListed()) return;
    const std::string& map = _wish.mapId;
    if (MultiplayerLobbyRolePlay::IsRolePlayMap(map) && !_rolePlay->IsLoaded()) {
        _search = StartRoutine(LoadRolePlayPlayerPropertiesThenGoOn());
        return;
    }
    const auto* room = _publicRooms.TryGetJoinableDirectPublicMapRoom(map, [&](const auto& each) {
        return IsRefused(each.RoomName) || _rolePlay->HasConflict(map, each.RoomInfo.properties);
    });
    if (!room) return CreateDirectPublicMapRoom();
    NetCore::LastSelectedRoomWay() = Way::Server;
    ConfigureNetCoreLobbyRoomContext(room->RoomName, map);
    AwaitAnswer(Realtime().JoinRoom(room->RoomName));
}

bool MultiplayerLobbyManager::IsRefused(const std::string& roomName) const {
    return std::ranges::count(_wish.refused, roomName) > 0;
}

Routine MultiplayerLobbyManager::LoadRolePlayPlayerPropertiesThenGoOn() {
    co_await _rolePlay->EnsureRolePlayPlayerPropertiesLoaded();
    _search = {};
    GoOn();
}

void MultiplayerLobbyManager::CreateDirectPublicMapRoom() {
    const std::string map = _wish.mapId;
    std::string name = _rolePlay->OwnerRoomName(map);
    if (name.empty() || IsRefused(name) || _publicRooms.Has(name))
        name = Format("{0}_Public_{1}", map, UniqueRandom().Range(1000, 999999));
    NetCore::LastSelectedRoomWay() = Way::Search;
    ConfigureNetCoreLobbyRoomContext(name, map);
    NetCore::LastSelectedRoom().MeetsOthers = _wish.refused.empty();
    ValueTable properties = NetCore::PropertiesOf(NetCore::LastSelectedRoom());
    properties.Set(PropertiesKeys::WithBotsKey, false);
    properties.Set(Keys::GameStartedRoomPropertyKey, true);
    AwaitAnswer(Realtime().CreateRoom({
        .name = name,
        .capacity = MultiplayerLobbyPublicRooms::GetDirectPublicMapMaxPlayers(map),
        .properties = properties,
        .lobbyKeys = Keys::BuildDirectPublicRoomPropertiesVisibleInLobby(),
    }));
}

void MultiplayerLobbyManager::HandleJoinedDirectPublicMapRoom() {
    const Room& room = *Realtime().CurrentRoom();
    const std::string map = MultiplayerLobbyPublicRooms::ResolveDirectPublicMapId(room.Properties(), _wish.mapId);
    if (_rolePlay->HasConflict(map, room.Properties())) {
        _wish.refused.push_back(room.Name());
        Realtime().LeaveRoom();  // GoOn then tries another room
        return;
    }
    _wish = {};
    _isInLobby = true;
    LoadMultiplayerGameScene(map);
}

}  // namespace game::TarnwickOnline
