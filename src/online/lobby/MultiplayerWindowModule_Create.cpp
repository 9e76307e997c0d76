#include "online/lobby/MultiplayerWindowModule_Create.h"

#include <algorithm>

#include "core/Trimmed.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Utf8.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/lobby/MultiplayerWindowServerMap.h"
#include "online/session/NetCore.h"
#include "services/AnalticsManager.h"

namespace game::TarnwickOnline {

namespace {

int LettersOf(const std::string& text) {
    return int(std::ranges::count_if(text, [](char byte) { return !ContinuesLetter(byte); }));
}

// Whether the name looks like the code of a private lobby, which is not allowed for other rooms.
bool IsCode(const std::string& name) {
    return name.size() == 5 && std::ranges::all_of(name, [](char sign) { return sign >= '0' && sign <= '9'; });
}

}  // namespace

void MultiplayerWindowModule_Create::Show() {
    MultiplayerWindowModuleCore::Show();
    _serverNameField->SetText("");
    _isPrivateServerCheck->SetIsOn(false);
    _withBots->SetIsOn(false);
    _nameWarning->SetActive(false);
    _withBotsRow->SetActive(MultiplayerWindow::Instance()->SelectedMode == GameMode::Shooter5x5);
    AnalticsManager::MultiplayerCreateServerOpen();
    DrawMapsList();
    RedrawCreateButton();
    ChangeIsPrivateStatus(false);
}

void MultiplayerWindowModule_Create::Hide() {
    ClearMapsList();
    MultiplayerWindowModuleCore::Hide();
}

void MultiplayerWindowModule_Create::ClearMapsList() {
    for (Transform* item : std::vector(_mapsRoot->Children())) Destroy(item->gameObject);
}

void MultiplayerWindowModule_Create::DrawMapsList() {
    ClearMapsList();
    const GameObject* item = Resources().Load<GameObject>("Prefabs/UI/MultiplayerWindowServerMap");
    const GameMode mode = MultiplayerWindow::Instance()->SelectedMode;
    for (const MapInfoPreset& map : Configuration::Data().Maps)
        if (map.IsOfferedIn(mode))
            Instantiate(*item, _mapsRoot.Get()).GetComponent<MultiplayerWindowServerMap>()->Set(map, *_rootToggleGroup);
}

bool MultiplayerWindowModule_Create::IsNamed() const { return !Trimmed(_serverNameField->GetText()).empty(); }

void MultiplayerWindowModule_Create::RedrawCreateButton() {
    const int letters = LettersOf(Trimmed(_serverNameField->GetText()));
    if (letters == 0 || letters >= ShortestName) _nameWarning->SetActive(false);
    for (const auto& warning : {_mapWarning, _passwordWarning}) warning->SetActive(false);
    _mapsTitle->SetText(IsNamed() ? "Choose a map for your room" : "Choose a map to play on it");
}

void MultiplayerWindowModule_Create::ChangeIsPrivateStatus(bool on) {
    _passwordRow->SetActive(on);
    _serverPasswordField->SetText("");
    _passwordWarning->SetActive(false);
}

void MultiplayerWindowModule_Create::CreateServer() {
    const std::string name = Trimmed(_serverNameField->GetText());
    const bool isNameWrong = LettersOf(name) < ShortestName || IsCode(name);
    const bool isPasswordMissing = _isPrivateServerCheck->IsOn() && Trimmed(_serverPasswordField->GetText()).empty();
    const std::vector<Toggle*> chosen = _rootToggleGroup->ActiveToggles();
    _nameWarning->SetActive(isNameWrong);
    _mapWarning->SetActive(!isNameWrong && chosen.empty());
    _passwordWarning->SetActive(isPasswordMissing);
    if (isNameWrong || isPasswordMissing || chosen.empty()) return;

    using Limits = MultiplayerRoomPlayerLimits;
    ServerRoomInfo room;
    room.Name = _serverNameField->GetText();
    room.MapName = chosen.front()->GetComponent<MultiplayerWindowServerMap>()->MapInfo.Id;
    room.Mode = Limits::NormalizeMode(MultiplayerWindow::Instance()->SelectedMode, room.MapName);
    room.MaxUsersCount = Limits::GetMaxUsersCount(room.Mode, room.MapName, 20);
    room.Password = _serverPasswordField->GetText();
    room.WithBots = _withBots->IsOn();
    ForceCreateServer(room);
    const Map::MapType map = Configuration::Data().GetMapInfo(room.MapName).Type;
    AnalticsManager::MultiplayerCreateServerStart(room.Name, room.IsPrivate, room.Mode, NameOf(map));
}

void MultiplayerWindowModule_Create::CreateDefaultServer() {
    ForceCreateServer({.Name = "123",
                       .Mode = GameMode::FreeMode,
                       .MapName = "Flatgrass",
                       .MaxUsersCount = 2,
                       .IsPrivate = true,
                       .Password = Platform().Setting("defaultRoomPassword")});
}

void MultiplayerWindowModule_Create::ForceCreateServer(const ServerRoomInfo& room) {
    MultiplayerWindow::Log("Create server!");
    const auto window = MultiplayerWindow::Instance();
    window->WaitForRoom();
    NetCore::LastSelectedRoomWay() = AnalticsManager::MultGameStartWay::Search;
    NetCore::Instance()->CreateRoom(room, [window] { window->EnterRoom(); });
}

}  // namespace game::TarnwickOnline
