#include "online/lobby/MultiplayerWindow.h"

#include <arpa/inet.h>

#include <charconv>

#include "core/Format.h"
#include "core/Lower.h"
#include "core/RemoteConfig.h"
#include "core/Saves.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"
#include "menu/StoreOpener.h"
#include "online/lobby/MultiplayerWindowModule_Create.h"
#include "online/lobby/MultiplayerWindowModule_Lobby.h"
#include "online/lobby/MultiplayerWindowModule_Servers.h"
#include "online/lobby/MultiplayerWindowPopup_Password.h"
#include "online/session/NetCore.h"
#include "online/session/RoomDoor.h"
#include "services/AnalticsManager.h"

namespace game::TarnwickOnline {

namespace {

constexpr std::string_view noInternet = "There is no connection to the internet.";
constexpr std::string_view notHere = "Playing with others is not possible where you are.";
constexpr std::string_view tooOld = "This version of the game is too old to play with others.";

// Whether the server is on this machine or in the local network, so that it is reached without the internet. True also
// for an empty name, as the game then looks for a local server.
bool IsInThisHouse(const std::string& server) {
    const std::string host = server.substr(0, server.rfind(':'));
    in_addr address{};
    if (inet_pton(AF_INET, host.c_str(), &address) != 1) return host.find('.') == host.npos || host.ends_with(".local");
    const uint32_t number = ntohl(address.s_addr);
    return number >> 24 == 127 || number >> 24 == 10 || number >> 20 == 0xac1 || number >> 16 == 0xc0a8 ||
           number >> 16 == 0xa9fe;
}

// Returns the numbers between the dots.
std::vector<int> NumbersOf(const std::string& version) {
    std::vector<int> numbers;
    for (const char* at = version.c_str(); *at;) {
        int number = 0;
        const auto [end, error] = std::from_chars(at, version.c_str() + version.size(), number);
        numbers.push_back(number);
        at = *end ? end + 1 : end;
    }
    return numbers;
}

bool IsChinese(const std::string& language) { return Lower(language).starts_with("zh"); }

void SetActive(const Ref<GameObject>& object, bool on) {
    if (object) object->SetActive(on);
}

}  // namespace

void MultiplayerWindow::Log(const std::string& message) {
    Log::Info("<color=#F1C900>[MultiplayerWindow] " + message + "</color>");
}

void MultiplayerWindow::TabPreset::Select(bool on) const {
    if (ButtonHolder) ButtonHolder->color = on ? Color(0.6436348f, 0.4117647f, 1) : Color::White;
    if (ArrowIcon) ArrowIcon->SetActive(on);
    if (Alpha) Alpha->alpha = on ? 1 : 0.4f;
}

// --- Opening ---

void MultiplayerWindow::Start() {
    ShowLastConnectionError();
    StartRoutine(Begin());
}

Routine MultiplayerWindow::Begin() {
    co_await CheckCountry();
    _quickPlayOnline = false;
    SetActive(createDefaultServerButton, false);
}

// Asks for the player's country only if the setting `countryService` names a web service. It is meant for makers whose
// servers must refuse players of some countries.
Routine MultiplayerWindow::CheckCountry() {
    const std::string service = Platform().Setting("countryService");
    if (service.empty()) co_return;
    const Task<WebAnswer> question = Web().Send(WebRequest(service));
    co_await Until([&question] { return question.IsDone(); });
    const WebAnswer& answer = question.Result();
    if (!answer.Succeeded()) {
        SetActive(Popups.Connecting, false);
        locationData.country = "us";
    } else if (const auto data = PlainJson::Read<LocationData>(answer.body)) {
        locationData = *data;
    }
}

void MultiplayerWindow::Show() {
    CloudAnalyticManager::TryTriggerEvent("multiplayer_window_opened");
    NetCore* core = NetCore::Instance();
    if (!core) return;
    if (!GameVersionIsOk()) return SetActive(Popups.NeedUpdate, true);
    if (!ServerIsInReach()) return ShowError(noInternet);
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    if (!NetCore::IsConnectedToMasterServer()) SetActive(Popups.Connecting, true);
    core->Connect([this] { Callback_Show(); },
                  [this](const auto& rooms) { _modules.Servers->RedrawServersList(rooms); });
}

bool MultiplayerWindow::IsAtLeast(const std::string& version, const std::string& minimum) {
    if (minimum.find('.') != minimum.npos) return NumbersOf(version) >= NumbersOf(minimum);
    std::string digits = version;
    std::erase(digits, '.');
    return NumbersOf(digits) >= NumbersOf(minimum);
}

bool MultiplayerWindow::ServerIsInReach() { return Web().IsReachable() || IsInThisHouse(Realtime().settings.server); }

bool MultiplayerWindow::GameVersionIsOk() {
    const std::string current = Platform().device.applicationVersion;
    const std::string minimum = RemoteConfig::GetValue<std::string>("MIN_VERSION", "0");
    Log::Info(Format(">>>Check min game version: current - {0} | min - {1}", current, minimum));
    return IsAtLeast(current, minimum);
}

// Enters the service's lobby, as no list of rooms arrives without that.
void MultiplayerWindow::EnsureJoinedToLobbyForLegacyFlow() {
    NetCore* core = NetCore::Instance();
    if (core && NetCore::IsConnectedToMasterServer() && !Realtime().InLobby()) core->JoinLobby();
}

void MultiplayerWindow::Callback_Show() {
    EnsureJoinedToLobbyForLegacyFlow();
    if (!GameVersionIsOk()) return Refuse(tooOld);
    const std::string country = Lower(locationData.country), language = Platform().device.language;
    Log::Error(Format("Country check: {0} | {1}", locationData.country, language));
    const bool anybodyMay = country.empty() && Platform().Setting("countryService").empty();
    if (!anybodyMay && (country == "cn" || country == "hk" || IsChinese(language))) return Refuse(notHere);

    Opened = true;
    SetActive(_window, true);
    SetActive(menu, !_quickPlayOnline);
    if (std::exchange(_quickPlayOnline, false)) {
        StartQuickPlay();
        _lobbyMenu->Hide();
        SetActive(_modes, true);
        SelectedMode = GameMode::KelvaryMod;
        SetTab(TabType::Create);
    } else {
        SetActive(Popups.Connecting, false);
        ChangeMenuTab(0);
    }
}

void MultiplayerWindow::Refuse(std::string_view reason) {
    Hide();
    ShowError(reason);
}

void MultiplayerWindow::Show(TabType tab) {
    SetTab(tab);
    SetActive(_window, true);
    SelectedModule->ResetView();
}

void MultiplayerWindow::PlayAutoOnline() {
    _quickPlayOnline = true;
    Show();
}

void MultiplayerWindow::StartQuickPlay() { StartRoutine(WatchQuickPlay()); }

Routine MultiplayerWindow::WatchQuickPlay() {
    co_await Seconds(2);
    SelectedMode = GameMode::KelvaryMod;
    AnalticsManager::PlayOnlineClick();
    co_await Seconds(8);
    if (!Popups.Connecting->ActiveSelf()) co_return;
    _lobbyMenu->StopAllRoutines();
    HideAllPopups();
    NetCore::Instance()->RequestDisconnect();
    Log::Info(">>>3");
    ShowError("The room server does not answer.");
}

void MultiplayerWindow::Hide() {
    UnsubscribeRoomsListUpdates();
    Opened = CreatingServer = _quickPlayOnline = false;
    tried.clear();
    if (NetCore* core = NetCore::Instance()) core->RequestDisconnect();
    NetCore::ChangeGameType(NetCore::GameStatusType::Offline);
    HideAllPopups();
    SetActive(Popups.LoadingMap, false);
    _lobbyMenu->Hide();
    SetActive(_modes, false);
    if (SelectedModule) SelectedModule->Hide();
    SetActive(_window, false);
}

void MultiplayerWindow::UnsubscribeRoomsListUpdates() {
    if (NetCore* core = NetCore::Instance()) core->_onRoomsListUpdated = {};
}

// --- Tabs ---

void MultiplayerWindow::ChangeMenuTab(int tab) {
    for (int i = 0; i < int(_lobbyTabs.size()); ++i) _lobbyTabs[i].Select(i == tab);
    SetActive(_modes, false);
    if (tab == 1) {
        SelectedModule = *_modules.Servers;
        _modules.Servers->Show();
    } else {
        _lobbyMenu->Show();
        _lobbyModes[int(SetSquidMode ? GameMode::SquidGame : GameMode::KelvaryMod)]->SetIsOn(true);
        _modules.Servers->Hide();
        if (tab == 2) _lobbyMenu->SetWorkspace(MultiplayerWindowModule_Lobby::WorkspaceType::Modes);
    }
    SetActive(_lobbyModesPanel, tab != 1);
    SetSquidMode = false;
}

void MultiplayerWindow::SetTab(TabType tab) {
    if (SelectedModule && tab != SelectedTab) {
        SelectedModule->ResetView();
        SelectedModule->Hide();
    }
    SelectedTab = tab;
    if (tab == TabType::Servers) SelectedModule = *_modules.Servers;
    if (tab == TabType::Create) SelectedModule = *_modules.Create;
    SelectedModule->Show();
    for (int i = 0; i < int(_tabs.size()); ++i) _tabs[i].Select(i == int(tab));
}

void MultiplayerWindow::StartMode() {
    using enum MultiplayerWindowModule_Lobby::WorkspaceType;
    switch (_lobbyMenu->SelectedWorkspace) {
        case KillOrDie: SelectedMode = GameMode::KillOrDie; break;
        case Modes: SelectedMode = GameMode::Shooter5x5; break;
        case Kelvary:
            const auto chosen = std::ranges::find_if(_lobbyModes, [](const auto& mode) { return mode->IsOn(); });
            SelectedMode = GameMode(chosen == _lobbyModes.end() ? 0 : chosen - _lobbyModes.begin());
            PellionCOnline::Saves::Saves::Current().LastLobbyMode = int(SelectedMode);
            break;
    }
    _lobbyMenu->Hide();
    SetActive(_modes, true);
    SetTab(TabType::Servers);
}

void MultiplayerWindow::BackToLobbyMenu() {
    if (SelectedModule) SelectedModule->Hide();
    ChangeMenuTab(0);
}

void MultiplayerWindow::AutoStart() {
    if (!CreatingServer) MultiplayerWindowModule_Lobby::ClickPlay(SelectedMode, SelectedMapInfo.Id);
}

// --- Popups ---

void MultiplayerWindow::HideAllPopups() {
    HideConnectionPopups();
    for (const auto* popup : {&Popups.ServersFull, &Popups.NeedUpdate, &Popups.ConnectionError})
        SetActive(*popup, false);
    if (Popups.Password) Popups.Password->Hide();
}

void MultiplayerWindow::HideConnectionPopups() {
    SetActive(Popups.Connecting, false);
    SetActive(Popups.RegionSwitching, false);
}

void MultiplayerWindow::ShowError(std::string_view text) {
    if (connectionErrorText) connectionErrorText->SetText(text);
    SetActive(Popups.ConnectionError, true);
}

void MultiplayerWindow::ShowLastConnectionError() {
    NetCore* core = NetCore::Instance();
    if (!core || core->LastConnectionStatus == NetCore::ConnectionStatus::Ok) return;
    core->LastConnectionStatus = NetCore::ConnectionStatus::Ok;
    ShowError(core->LastConnectionError);
}

void MultiplayerWindow::UpdateApp() {
    StoreOpener::OpenStorePage(Platform().device.applicationId);
    HideAllPopups();
}

// --- Rooms ---

void MultiplayerWindow::WaitForRoom() { SetActive(Popups.LoadingMap, true); }

void MultiplayerWindow::EnterRoom() {
    HideAllPopups();
    RoomDoor::OpenMap();
}

bool MultiplayerWindow::OnRoomFailed(int code) {
    SetActive(Popups.LoadingMap, false);
    // The server may have sent him into the new room of another player, which has ended or is full by now.
    // The next one is then his own in any case.
    if (std::exchange(CreatingServer, false) && NetCore::LastSelectedRoom().MeetsOthers &&
        (code == RealtimeError::RoomNotFound || code == RealtimeError::RoomFull))
        tried.push_back(NetCore::LastSelectedRoom().Name);
    // Switches all maps off, so that a second tap on the same one counts.
    if (!_modules.Create->IsNamed()) _modules.Create->_rootToggleGroup->SetAllOff();
    const bool isAsked = Popups.Password->gameObject.ActiveSelf();
    if (isAsked && code == RealtimeError::WrongPassword) {
        Popups.Password->OnWrongPassword();
        return true;
    }
    Popups.Password->Hide();
    if (!tried.empty()) {
        AutoStart();  // quick play tries the next room with this map
        return true;
    }
    // The player has left the service's lobby if the refusal came from the room itself.
    EnsureJoinedToLobbyForLegacyFlow();
    return false;
}

}  // namespace game::TarnwickOnline
