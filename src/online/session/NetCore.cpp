#include "online/session/NetCore.h"

#include <algorithm>

#include "boot/LoadScreen.h"
#include "core/Format.h"
#include "core/Saves.h"
#include "core/TellPlayer.h"
#include "core/Trimmed.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/base/Scenes.h"
#include "engine/base/UniqueRandom.h"
#include "engine/data/Resources.h"
#include "engine/net/Protocol.h"
#include "engine/net/RealtimeClient.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Text.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyInviteCodeUtility.h"
#include "online/lobby/MultiplayerLobbyManager.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/session/KeptByRoom.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/RealtimeRegionSelector.h"
#include "online/session/bl_Extensions.h"
#include "room_server/LocalServerSearch.h"
#include "services/AdsManager.h"

namespace game::TarnwickOnline {

namespace {

constexpr const char* mainMenu = "MainMenu";
constexpr const char* serverId = "2b9d7c1e-58f4-4a0b-9c36-e1d27f60a845";
constexpr int mostUserIds = 5;

// The player left while a room was being entered: he leaves it as soon as the answer comes.
Static<bool> wentAway{false};

bool IsLinked() {
    return Realtime().State() != ClientState::Disconnected && Realtime().State() != ClientState::Disconnecting;
}

// Leaves the windows open that tell why the player is back in the menu.
void HideConnectionPopups() {
    if (const auto window = MultiplayerWindow::Instance()) window->HideConnectionPopups();
}

GameMode ModeIn(const ValueTable& properties, GameMode otherwise) {
    return EnumFromName<GameMode>(properties.Get<std::string>("GameMode")).value_or(otherwise);
}

ServerRoomInfo RecordOf(const RoomInfo& listed) {
    ServerRoomInfo room;
    room.Name = listed.name;
    room.MapName = listed.properties.Get<std::string>("MapName");
    const GameMode mode = ModeIn(listed.properties, GameMode::FreeMode);
    room.Mode = MultiplayerRoomPlayerLimits::NormalizeMode(mode, room.MapName);
    room.CurrentUsersCount = listed.players;
    room.MaxUsersCount = MultiplayerRoomPlayerLimits::GetMaxUsersCount(room.Mode, room.MapName, listed.capacity);
    room.IsPrivate = listed.properties.Get<bool>("IsPrivate");
    room.Password = listed.hasPassword ? "*" : "";
    room.WithBots = listed.properties.Get<bool>("WithBots");
    room.RoomInfo = listed;
    return room;
}

}  // namespace

void NetCore::AwakeSingleton() {
    Realtime().findTemplate = [](std::string_view name) {
        return Resources().Load<GameObject>("Network/" + std::string(name));
    };
    Realtime().rights = RightsInRooms();
    Realtime().isHidden = [] { return FindComponent<LoadScreen>() != nullptr; };
}

void NetCore::Log(const std::string& message) { Log::Info("<color=#C411D2>" + message + "</color>"); }

void NetCore::ChangeGameType(GameStatusType type) {
    if (type == GameStatusType::Online) _offlineTransitionPendingAfterExitToMainMenu = false;
    gameType = type;
    OnGameTypeChange->Raise(type);
}

void NetCore::ResetSpawnedItems() {
    SpawnedProps.clear();
    SpawnedActors.clear();
    SpawnedVehicles.clear();
}

// --- The service ---

void NetCore::Connect(std::function<void()> onConnectionStarted, RoomsListener onRoomsListUpdated) {
    _onConnectionStarted = std::move(onConnectionStarted);
    _onRoomsListUpdated = std::move(onRoomsListUpdated);
    _disconnectRequested = false;  // the player wants to stay connected after all
    if (IsConnectedToMasterServer()) {
        if (const auto started = std::exchange(_onConnectionStarted, {})) started();
    } else if (Realtime().State() == ClientState::Disconnected) {
        OpenConnection();
    } else {
        Log(Format("Waiting for master connection. State: {0}, server: {1}", NameOf(Realtime().State()),
                   NameOf(Realtime().Stage())));
    }
}

void NetCore::OpenConnection() {
    RealtimeSettings& settings = Realtime().settings;
    // The local server that was found before may have ended, or an older one has turned up.
    usesLocalServer |= settings.server.empty();
    if (usesLocalServer && !search.IsRunning()) search = StartRoutine(FindLocalServer());
    if (usesLocalServer) return;
    Dial();
}

Routine NetCore::FindLocalServer() {
    constexpr float step = 0.1f;   // real seconds
    constexpr int mostSteps = 50;  // to wait until the server that was started here answers
    Log("Looking for a room server in this house...");
    room_server::LocalServerSearch nearby;
    co_await RealSeconds(nearby.patience);
    nearby.Ask();  // another game may have started one meanwhile
    co_await RealSeconds(step);
    if (nearby.Servers().empty()) {
        Log("There is none: starting one...");
        try {
            nearby.StartServer();
        } catch (const std::runtime_error& failure) {
            Log::Error(failure.what());
        }
        for (int i = 0; i < mostSteps && nearby.Servers().empty(); ++i) {
            co_await RealSeconds(step);
            nearby.Ask();
        }
        // Another game that looked at the same moment has started one, too. Both games then take the older server.
        constexpr int stepsForOthers = 12;
        for (int i = 0; i < stepsForOthers; ++i) {
            nearby.Ask();
            co_await RealSeconds(step);
        }
    }
    // Without a server the connection fails, and the player is told.
    Realtime().settings.server = nearby.Servers().empty() ? "127.0.0.1:1" : nearby.Servers().front();
    Dial();
}

void NetCore::Dial() {
    Log("Connecting to master...");
    RealtimeSettings& settings = Realtime().settings;
    settings.appId = serverId;
    settings.version = "KELVARY_PROD_" + Platform().device.applicationVersion;
    settings.key = Platform().device.id;
    settings.region = RealtimeRegionSelector::GetSavedOrDefaultRealtimeCode();
    TakeUserId();
    Realtime().Me().SetNickname(PellionCOnline::Saves::Saves::Current().Nickname);
    Realtime().Connect();
    Log("Selected region: " + settings.region);
}

void NetCore::TakeUserId() { Realtime().settings.userId = "User_" + std::to_string(UniqueRandom().Range(0, 999999)); }

bool NetCore::IsConnectedToMasterServer() { return Realtime().IsOnMaster(); }

void NetCore::JoinLobby() {
    Log("Joining to lobby...");
    Realtime().JoinLobby();
}

// A server that lacks the wanted region offers its first one. That is right for a player who comes to the server, but
// not for one who switches the region there.
static bool IsInOtherRegion() {
    using Codes = MultiplayerLobbyInviteCodeUtility;
    return Codes::NormalizeRegionToken(Realtime().CurrentRegion()) !=
           Codes::NormalizeRegionToken(Realtime().settings.region);
}

static void GoBackTo(const std::string& region, const std::string& server) {
    RealtimeRegionSelector::SaveSelectedRealtimeCode(region);
    Realtime().settings.region = region;
    Realtime().settings.server = server;
}

void NetCore::OnConnectedToMaster() {
    userIdsTried = 0;
    Log("Connected to master");
    Log(Realtime().CurrentRegion() + "<<<");
    if (SwitchingRegion && !regionBefore.empty() && Realtime().settings.server == serverBefore && IsInOtherRegion()) {
        GoBackTo(std::exchange(regionBefore, {}), serverBefore);
        if (IsInOtherRegion()) {
            Realtime().Disconnect();  // OnDisconnected then connects to the region before
            return;
        }
    }
    if (std::exchange(SwitchingRegion, false)) {
        if (!RoomCache.empty()) OnRoomList({});
        JoinLobby();
        if (std::exchange(regionBefore, {}).empty()) Tell("That region is out of reach.");
    }
    if (*_offlineTransitionPendingAfterExitToMainMenu) JoinLobby();
    if (const auto started = std::exchange(_onConnectionStarted, {})) {
        HideConnectionPopups();
        started();
    }
}

void NetCore::OnJoinedLobby() {
    Log("Joined to lobby");
    listIsNew = true;
    if (std::exchange(*_offlineTransitionPendingAfterExitToMainMenu, false)) ChangeGameType(GameStatusType::Offline);
}

void NetCore::OnLeftLobby() { Log("Left lobby"); }

void NetCore::OnRefused(int code, const std::string& text) {
    Log(Format("The room server refused a request: {0} - {1}", code, text));
    // Another player may have drawn the same random id. OnDisconnected tries a new one.
    userIdInUse = code == RealtimeError::UserIdInUse && !Realtime().InRoom();
    // The player can do nothing about the others: most follow from a change that has not reached this device yet.
    if (code == RealtimeError::TooMuch && Realtime().InRoom()) TellPlayer(AsTyped(text));
}

void NetCore::OnDisconnected(DisconnectCause cause) {
    const std::string reason(NameOf(cause));
    if (_exitToMainMenuRequested) {
        Log("Disconnected during exit to menu: " + reason);
        return CompleteExitToMainMenu();
    }
    Log("Disconnected: " + reason);
    if (_disconnectRequested) return CompleteDisconnectSequence();
    if (std::exchange(userIdInUse, false) && ++userIdsTried < mostUserIds) {
        TakeUserId();
        Realtime().Connect();
        return;
    }
    if (SwitchingRegion) return GoOnSwitchingRegion(cause);
    if (cause == DisconnectCause::OwnWish) {
        if (_onConnectionStarted) OpenConnection();  // the player has asked to connect again meanwhile
        return;
    }
    const bool hadBegun = !_onConnectionStarted;
    const bool wasOnline = IsOnline();
    if (const auto window = MultiplayerWindow::Instance(); window && window->Opened) window->Hide();
    // The lobby shows the error itself.
    const bool isInLobby = MultiplayerLobbyManager::Instance() && !GetScenes().IsLoading();
    CompleteDisconnectSequence();
    if (wasOnline) {
        _offlineTransitionPendingAfterExitToMainMenu = false;
        ChangeGameType(GameStatusType::Offline);
        if (!isInLobby) OpenMainMenu();
    }
    if (wasOnline || MultiplayerWindow::Instance())
        Tell(cause == DisconnectCause::VotedOut ? "The other players have voted out somebody from your network."
             : hadBegun                         ? "The connection to the room server is lost."
             : cause == DisconnectCause::Server
                 ? "The room server has turned this game away. Do you all have the same version of it?"
                 : "The room server is out of reach.");
}

// --- The region ---

void NetCore::Move(const std::string& realtimeCode, std::string server) {
    RealtimeSettings& settings = Realtime().settings;
    regionBefore = Realtime().CurrentRegion();
    serverBefore = std::exchange(settings.server, std::move(server));
    settings.region = realtimeCode;
    SwitchingRegion = true;
    Realtime().Disconnect();
}

void NetCore::GoOnSwitchingRegion(DisconnectCause cause) {
    if (cause != DisconnectCause::OwnWish) {
        if (regionBefore.empty()) {  // the region before is out of reach, too
            SwitchingRegion = false;
            return OnDisconnected(cause);
        }
        GoBackTo(std::exchange(regionBefore, {}), serverBefore);
    }
    Realtime().Connect();
}

// --- Rooms ---

void NetCore::OnRoomList(const std::vector<RoomInfo>& entries) {
    MultiplayerWindow::Log(Format("Rooms: {0}", entries.size()));
    bool changed = false;
    if ((std::exchange(listIsNew, false) || entries.empty()) && !RoomCache.empty()) {
        RoomCache.clear();
        changed = true;
    }
    for (const RoomInfo& entry : entries) {
        if (entry.removed || IsMultiplayerLobbyRoom(entry)) {
            changed |= RoomCache.erase(entry.name) > 0;
        } else {
            RoomCache[entry.name] = RecordOf(entry);
            changed = true;
        }
    }
    if (!changed) return;
    std::vector<ServerRoomInfo> rooms;
    for (const auto& [name, room] : RoomCache) rooms.push_back(room);
    if (const auto listener = _onRoomsListUpdated) listener(rooms);
    Log(Format("Rooms list updated: rooms count - {0}", rooms.size()));
}

bool NetCore::IsMultiplayerLobbyRoom(const RoomInfo& listed) {
    using Keys = MultiplayerLobbyConstants;
    const auto text = [&](const char* key) { return listed.properties.Get<std::string>(key); };
    const auto isCode = MultiplayerLobbyInviteCodeUtility::IsInviteCodeFormatValid;
    return text(Keys::RoomKindRoomPropertyKey) == Keys::LobbyRoomKindValue ||
           isCode(text(Keys::InviteCodeRoomPropertyKey)) ||
           (!IsBlank(text(Keys::HostDisplayNameRoomPropertyKey)) && isCode(listed.name));
}

void NetCore::CreateRoom(ServerRoomInfo room, std::function<void()> onJoined) {
    LastSelectedRoom() = std::move(room);
    _onJoinedRoom = std::move(onJoined);
    wish = Wish::Create;
    AskToCreate();
}

void NetCore::JoinRoom(const std::string& name, std::function<void()> onJoined, const std::string& password) {
    LastSelectedRoom().Name = name;
    LastSelectedRoom().Password = password;
    _onJoinedRoom = std::move(onJoined);
    wish = Wish::Join;
    AskToJoin();
}

void NetCore::JoinOrCreateRoom(const ServerRoomInfo& room, std::function<void()> onJoined) {
    LastSelectedRoom() = room;
    _onJoinedRoom = std::move(onJoined);
    wish = Wish::JoinOrCreate;
    AskToCreate();  // asks to create first, as the server takes requests for unknown names as guesses
}

ValueTable NetCore::PropertiesOf(const ServerRoomInfo& room) {
    using Keys = PropertiesKeys;
    ValueTable properties{
        {Keys::TimeRoomKey, 9999999},     {Keys::GameModeKey, "FFA"},      {Keys::SceneNameKey, room.MapName},
        {Keys::RoomRoundKey, "OneMacht"}, {Keys::TeamSelectionKey, true},  {Keys::CustomSceneName, room.MapName},
        {Keys::RoomGoal, 9999999},        {Keys::RoomFriendlyFire, true},  {Keys::MaxPing, 999999},
        {Keys::RoomPassword, ""},         {"WithBots", room.WithBots},     {"Password", ""},
        {"IsPrivate", room.IsPrivate},    {"GameMode", NameOf(room.Mode)}, {"MapName", room.MapName}};
    if (room.MeetsOthers)
        properties.Set(uint8_t(engine::protocol::RoomKey::Kind),
                       Format("{0} {1} {2}", NameOf(room.Mode), room.MapName, room.WithBots));
    return properties;
}

void NetCore::AskToCreate() {
    using Limits = MultiplayerRoomPlayerLimits;
    ServerRoomInfo& room = LastSelectedRoom();
    room.Mode = Limits::NormalizeMode(room.Mode, room.MapName);
    room.MaxUsersCount = Limits::GetMaxUsersCount(room.Mode, room.MapName, room.MaxUsersCount);
    Log("Creating room " + room.Name + "...");
    const bool asked = Realtime().CreateRoom({
        .name = room.Name,
        .capacity = std::clamp(room.MaxUsersCount, 0, 255),
        .properties = PropertiesOf(room),
        .lobbyKeys = {"IsPrivate", "MapName", "GameMode", "Password", "rWb", "WithBots"},
        .password = room.Password,
    });
    CloudAnalyticManager::TryTriggerMapsEvent(room.MapName);
    if (!asked) RoomFailed(0, {});
}

void NetCore::AskToJoin() {
    const ServerRoomInfo& room = LastSelectedRoom();
    Log("Joining to room " + room.Name + "...");
    if (!Realtime().JoinRoom(room.Name, room.Password)) RoomFailed(0, {});
}

void NetCore::OnCreatedRoom() { Log("Room created"); }

void NetCore::OnJoinedRoom() {
    if (std::exchange(*wentAway, false) || _disconnectRequested || *_offlineTransitionPendingAfterExitToMainMenu) {
        Realtime().LeaveRoom();
        return;
    }
    wish = Wish::None;
    ApplyCurrentRoomPlayerLimit();
    // Kills of another room would count here until the map is loaded.
    if (!bl_Extensions::HasCountsOf(*Realtime().CurrentRoom())) bl_Extensions::ResetKillsAndDeaths(Realtime().Me());
    if (const auto joined = std::exchange(_onJoinedRoom, {})) joined();
    Log("Joined to the room");
}

void NetCore::OnJoinRoomFailed(int code, const std::string& text) {
    Log(Format("Joining to the room failed: {0} - {1}", code, text));
    RoomFailed(code, text);
}

void NetCore::OnCreateRoomFailed(int code, const std::string& text) {
    Log(Format("Creating the room failed: {0} - {1}", code, text));
    if (wish == Wish::JoinOrCreate && code == RealtimeError::RoomExists) {  // another player has created it already
        wish = Wish::Join;
        AskToJoin();
    } else {
        RoomFailed(code, text);
    }
}

std::string NetCore::TextOf(int roomFailure, std::string_view reason) {
    switch (roomFailure) {
        case RealtimeError::RoomNotFound: return "This room is closed.";
        case RealtimeError::RoomFull: return "This room is full.";
        case RealtimeError::RoomExists: return "There is already a room with this name.";
        case RealtimeError::WrongPassword: return "The password is wrong.";
        default: return reason.empty() ? "This room cannot be entered." : AsTyped(reason) + ".";
    }
}

void NetCore::LeaveNextRoom() { wentAway = true; }

void NetCore::RoomFailed(int code, const std::string& reason) {
    wentAway = false;
    if (std::exchange(wish, Wish::None) == Wish::None) return;  // other code had asked for the room
    _onJoinedRoom = {};
    const auto window = MultiplayerWindow::Instance();
    if (window && window->OnRoomFailed(code)) return;
    if (!window) ExitOnlineSessionToMainMenu();  // the error is shown there
    Tell(TextOf(code, reason));
}

void NetCore::ApplyCurrentRoomPlayerLimit() {
    Room* room = Realtime().CurrentRoom();
    if (!room) return;
    ServerRoomInfo& record = LastSelectedRoom();
    record.MapName = room->Get("MapName", record.MapName);
    // The mode of a friends' room follows from its map alone: the host may have looked at other rooms before.
    using Lobby = MultiplayerLobbyConstants;
    const bool isOfFriends = room->Get<std::string>(Lobby::RoomKindRoomPropertyKey) == Lobby::LobbyRoomKindValue;
    const GameMode wished = isOfFriends ? GameMode::KelvaryMod : ModeIn(room->Properties(), record.Mode);
    record.Mode = MultiplayerRoomPlayerLimits::NormalizeMode(wished, record.MapName);
    const int limit = MultiplayerRoomPlayerLimits::GetMaxUsersCount(record.Mode, record.MapName, room->Capacity());
    if (Realtime().IsHost()) {
        if (room->Capacity() > 0 && room->Capacity() < limit) room->SetCapacity(limit);
        const std::string mode(NameOf(record.Mode));
        const bool isTold = room->Properties().Has("GameMode");
        const bool hasOwnMode = record.Mode == GameMode::RolePlay || record.Mode == GameMode::Soccer;
        if ((isTold || hasOwnMode) && room->Get<std::string>("GameMode") != mode) room->Set("GameMode", mode);
    }
    record.CurrentUsersCount = room->PlayerCount();
    record.MaxUsersCount = limit;
}

// --- Going home ---

void NetCore::OnLeftRoom() {
    Log::Info("Master client is leaving the room.");
    if (Realtime().State() == ClientState::Disconnected) return;  // OnDisconnected follows
    if (_exitToMainMenuRequested)
        CompleteExitToMainMenu();
    else if (_disconnectRequested)
        BeginDisconnectSequence();
}

void NetCore::RequestDisconnect() {
    Log("Disconnect from master...");
    AdsManager::ResetLocalOnlineAdWatchState();
    PlotAreaSaveManager::SaveCurrentPlot();
    if (std::exchange(_disconnectRequested, true)) return;
    _offlineTransitionPendingAfterExitToMainMenu = false;
    SwitchingRegion = false;
    BeginDisconnectSequence();
}

void NetCore::BeginDisconnectSequence() {
    if (Realtime().LeaveRoom()) return;
    if (Realtime().State() == ClientState::Disconnected) return CompleteDisconnectSequence();
    Realtime().Disconnect();
}

void NetCore::CompleteDisconnectSequence() {
    ForgetWishes();
    HideConnectionPopups();
}

void NetCore::ForgetWishes() {
    search.Stop();
    _disconnectRequested = _exitToMainMenuRequested = SwitchingRegion = userIdInUse = false;
    userIdsTried = 0;
    _onConnectionStarted = _onJoinedRoom = {};
    _onRoomsListUpdated = {};
    wentAway = IsLinked() && (*wentAway || wish != Wish::None);
    wish = Wish::None;
    if (!Realtime().InLobby()) RoomCache.clear();  // the service tells all rooms only on entry into its lobby
}

void NetCore::ExitOnlineSessionToMainMenu(const std::string& why) {
    Log("Exit online session to main menu...");
    AdsManager::ResetLocalOnlineAdWatchState();
    if (std::exchange(_exitToMainMenuRequested, true)) return;
    whySentHome = why;
    SwitchingRegion = _disconnectRequested = false;
    PlotAreaSaveManager::SaveCurrentPlotBeforeExitToMenu();
    PlotArea::ReleaseOnlineOwnershipForCurrentPlayer();
    if (!Realtime().LeaveRoom() && Realtime().State() != ClientState::LeavingRoom) CompleteExitToMainMenu();
}

void NetCore::CompleteExitToMainMenu() {
    // A server that has not answered yet may never do so, and the menu would count as online for all that time.
    if (!Realtime().IsConnected()) Realtime().Disconnect();
    Realtime().SetQueuePaused(false);
    ForgetWishes();
    HideConnectionPopups();
    LastConnectionStatus = ConnectionStatus::Ok;
    const bool waitsForLobby = IsLinked() && !Realtime().InLobby();
    _offlineTransitionPendingAfterExitToMainMenu = waitsForLobby;
    if (waitsForLobby)
        Realtime().JoinLobby();
    else
        ChangeGameType(GameStatusType::Offline);
    OpenMainMenu();
    if (!whySentHome.empty()) Tell(std::exchange(whySentHome, {}));
}

// Loads the menu even while a map is loading, as that map would open over the menu.
void NetCore::OpenMainMenu() {
    if (GetScenes().IsLoading() || GetScenes().Active().Name() != mainMenu) GetScenes().Load(mainMenu);
}

void NetCore::Tell(std::string problem) {
    Log::Warning(problem);
    LastConnectionError = std::move(problem);
    LastConnectionStatus = ConnectionStatus::Failed;
    // A menu that is still loading shows the error once it is open.
    if (const auto window = MultiplayerWindow::Instance(); window && !GetScenes().IsLoading())
        window->ShowLastConnectionError();
}

}  // namespace game::TarnwickOnline
