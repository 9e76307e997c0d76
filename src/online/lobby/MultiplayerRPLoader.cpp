#include "online/lobby/MultiplayerRPLoader.h"

#include <algorithm>
#include <charconv>

#include "content/VeltroServer.h"
#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "core/RemoteConfig.h"
#include "core/Trimmed.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Scenes.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/Web.h"
#include "engine/ui/Text.h"
#include "modes/roleplay/MultiplayerLobbyRolePlay.h"
#include "modes/roleplay/plots/UserAndPlots.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/session/NetCore.h"
#include "online/session/RoomDoor.h"
#include "services/AnalticsManager.h"

namespace game::TarnwickOnline {

using Keys = MultiplayerLobbyConstants;

namespace {

constexpr std::string_view roomName = "RP_room";
constexpr int mostPlayers = 20;

// Returns 12 for "RP_room12", and -1 for any other name.
int NumberOfRoom(std::string_view name) {
    int number = -1;
    if (!name.starts_with(roomName)) return number;
    const char* const end = name.data() + name.size();
    const auto read = std::from_chars(name.data() + roomName.size(), end, number);
    return read.ec == std::errc() && read.ptr == end ? number : -1;
}

std::string Numbered(int number) { return std::string(roomName) + std::to_string(number); }

}  // namespace

void MultiplayerRPLoader::Wake() {
    instance = Ref<MultiplayerRPLoader>(this);
    const auto window = MultiplayerWindow::Instance();
    if (window) window->gameObject.SetActive(!*IsRp);
    if (!multiplayerButton) return;
    if (Transform* label = multiplayerButton->transform.Find("Label"))
        label->GetComponent<Text>()->SetText(*IsRp ? "MULTIPLAYER RP" : "MULTIPLAYER");
    if (*IsRp) {
        multiplayerButton->OnClick.Add(*this, &MultiplayerRPLoader::OnMultiplayerButtonClick);
        return;
    }
    multiplayerButton->OnClick.Add([] {
        if (const auto rooms = MultiplayerWindow::Instance()) rooms->Show();
    });
    Destroy(gameObject);
}

void MultiplayerRPLoader::Start() {
    if (!*IsRp) return;
    ReConnect();
    Realtime().Me().Set(Keys::RolePlayPlayerPropertiesKey, {});
}

void MultiplayerRPLoader::OnEnable() { Realtime().AddListener(*this); }

void MultiplayerRPLoader::OnDisable() { Realtime().RemoveListener(*this); }

// --- Pop-ups ---

GameObject* MultiplayerRPLoader::PopUp(PopupType type) {
    HideAllPopUps();
    const auto found = std::ranges::find(popups, type, &Popup::popupType);
    return found == popups.end() ? nullptr : found->popUp.Get();
}

void MultiplayerRPLoader::HideAllPopUps() {
    for (const Popup& popup : popups)
        if (popup.popUp) popup.popUp->SetActive(false);
}

void MultiplayerRPLoader::Show(PopupType type) {
    if (GameObject* popup = PopUp(type)) popup->SetActive(true);
    OnPopupShown->Raise(type);
}

void MultiplayerRPLoader::HideConnectionPopup() {
    for (const Popup& popup : popups)
        if (popup.popUp && popup.popupType == PopupType::Connection) popup.popUp->SetActive(false);
    OnPopupHidden->Raise(PopupType::Connection);
}

void MultiplayerRPLoader::CloseUpdateWindow() {
    multiplayerButton->gameObject.SetActive(false);
    HideAllPopUps();
}

// --- To the lobby ---

bool MultiplayerRPLoader::CheckButton(const std::string& country) {
    const auto upper = [](std::string text) {
        for (char& sign : text) sign = char(std::toupper(uint8_t(sign)));
        return text;
    };
    const std::string barred = upper(RemoteConfig::GetValue<std::string>("MULT_BLACKLIST", ""));
    const std::string code = upper(std::string(Trimmed(country)));
    const bool isBarred = !IsBlank(barred) && !code.empty() && barred.find(code) != barred.npos;
    const bool shows = ForcedMultiplayerAllowedCountries.contains(code) || !isBarred;
    multiplayerButton->gameObject.SetActive(shows);
    return shows;
}

bool MultiplayerRPLoader::MayConnect() {
    Show(PopupType::Connection);
    const bool isNewEnough = MultiplayerWindow::GameVersionIsOk();
    if (isNewEnough && MultiplayerWindow::ServerIsInReach()) return true;
    Show(isNewEnough ? PopupType::ConnectionError : PopupType::NeedsUpdate);
    return false;
}

void MultiplayerRPLoader::Connect() {
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    const Ref<MultiplayerRPLoader> self(this);
    NetCore::Instance()->Connect(
        [self] {
            if (self) self->HideConnectionPopup();
        },
        {});
}

Routine MultiplayerRPLoader::ReConnectRoutine() {
    if (GameStatus::IsOnline()) NetCore::Instance()->RequestDisconnect();
    co_await NextFrame();
    const auto window = MultiplayerWindow::Instance();
    if (!window) co_return;
    co_await window->CheckCountry();
    if (CheckButton(window->locationData.country) && MayConnect()) Connect();
}

void MultiplayerRPLoader::OnMultiplayerButtonClick() {
    if (_openLobbyAfterMasterConnection || !MayConnect()) return;
    _openLobbyAfterMasterConnection = true;
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    if (Realtime().IsOnMaster()) return OnConnectedToMaster();
    if (!Realtime().IsConnected()) return Connect();
    _reconnectToMasterAfterDisconnect = true;
    NetCore::Instance()->RequestDisconnect();
}

void MultiplayerRPLoader::OnConnectedToMaster() {
    if (!std::exchange(_openLobbyAfterMasterConnection, false)) return;
    _reconnectToMasterAfterDisconnect = false;
    HideConnectionPopup();
    OpenMultiplayerLobby();
}

void MultiplayerRPLoader::OnDisconnected(DisconnectCause) {
    if (std::exchange(_reconnectToMasterAfterDisconnect, false)) {
        if (_openLobbyAfterMasterConnection) Connect();
    } else if (std::exchange(_openLobbyAfterMasterConnection, false)) {
        HideConnectionPopup();
        Show(PopupType::ConnectionError);
    }
}

void MultiplayerRPLoader::OpenMultiplayerLobby() {
    if (IsBlank(multiplayerLobbySceneName))
        return LoggerHelper::LogError("Multiplayer lobby scene name is not assigned.");
    GetScenes().Load(multiplayerLobbySceneName);
}

// --- Straight into the city ---

std::string MultiplayerRPLoader::ChooseRoom(const std::map<std::string, ServerRoomInfo>& rooms,
                                            const std::vector<int>& plots) {
    int next = 0;
    std::string chosen;
    for (const auto& [name, room] : rooms) {
        if (!name.starts_with(roomName)) continue;
        if (room.CurrentUsersCount < mostPlayers) {
            chosen = name;
            break;
        }
        next = std::max(next, NumberOfRoom(name) + 1);
    }
    if (chosen.empty()) chosen = Numbered(next);
    const std::string me = VeltroServer::ShownId();
    for (const auto& [name, room] : rooms) {
        if (name != chosen || !room.RoomInfo) continue;
        for (const UserAndPlots& owner :
             UserAndPlots::Read(room.RoomInfo->properties.Get<Value>(Keys::OccupiedPlotsRoomPropertyKey)))
            if (owner.userId != me &&
                std::ranges::find_first_of(owner.occupiedPlots, plots) != owner.occupiedPlots.end())
                chosen = Numbered(NumberOfRoom(chosen) + 1);
    }
    return chosen;
}

void MultiplayerRPLoader::StartRP() {
    StopRoutine(_startRPCoroutine);
    _startRPCoroutine = StartRoutine(StartRPRoutine());
}

Routine MultiplayerRPLoader::StartRPRoutine() {
    const auto answer = std::make_shared<std::optional<std::string>>();
    VeltroServer::GetPlayersPropertiesAll([answer](const auto& text) { *answer = text.value_or(""); });
    const auto hasAnswered = [answer] { return answer->has_value(); };
    co_await Until(hasAnswered);
    const auto houses = MultiplayerLobbyRolePlay::DeserializeRolePlayPlayerProperties(**answer);
    Realtime().Me().Set(Keys::RolePlayPlayerPropertiesKey, GeneralJson::Write(houses));
    std::vector<int> plots;
    for (const PlayersPropertie& house : houses) plots.push_back(house.plotId);
    NetCore& core = *NetCore::Instance();
    const ServerRoomInfo room{.Name = ChooseRoom(core.RoomCache, plots),
                              .Mode = GameMode::RolePlay,
                              .MapName = rpMapName,
                              .MaxUsersCount = mostPlayers};
    AnalticsManager::MultiplayerRpGameStart();
    core.JoinOrCreateRoom(room, RoomDoor::OpenMap);
}

// --- The other button ---

void MultiplayerRPButton::OnClick() {
    if (auto* loader = MultiplayerRPLoader::Instance()) return loader->OnMultiplayerButtonClick();
    LoggerHelper::Log("MultiplayerRPLoader is null");
}

void MultiplayerRPButton::OnEnable() {
    MultiplayerRPLoader::OnPopupShown->Add(*this, &MultiplayerRPButton::Show);
    MultiplayerRPLoader::OnPopupHidden->Add(*this, &MultiplayerRPButton::Hide);
}

void MultiplayerRPButton::OnDisable() {
    MultiplayerRPLoader::OnPopupShown->RemoveAll(*this);
    MultiplayerRPLoader::OnPopupHidden->RemoveAll(*this);
}

void MultiplayerRPButton::Show(MultiplayerRPLoader::PopupType type) {
    for (const auto& popup : popups)
        if (popup.popUp) popup.popUp->SetActive(popup.popupType == type);
}

void MultiplayerRPButton::Hide(MultiplayerRPLoader::PopupType type) {
    for (const auto& popup : popups)
        if (popup.popUp && popup.popupType == type) popup.popUp->SetActive(false);
}

}  // namespace game::TarnwickOnline
