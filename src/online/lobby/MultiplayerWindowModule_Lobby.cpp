#include "online/lobby/MultiplayerWindowModule_Lobby.h"

#include <algorithm>

#include "core/Format.h"
#include "core/Saves.h"
#include "engine/base/EnumNames.h"
#include "engine/base/World.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/lobby/MultiplayerWindowModule_Create.h"
#include "online/lobby/MultiplayerWindowModule_Servers.h"
#include "services/AnalticsManager.h"

namespace game::TarnwickOnline {

void MultiplayerWindowModule_Lobby::Show() {
    MultiplayerWindowModuleCore::Show();
    AnalticsManager::MultiplayerLobbyOpen();
    SetWorkspace(WorkspaceType::Kelvary);
}

void MultiplayerWindowModule_Lobby::SetWorkspace(WorkspaceType workspace) {
    SelectedWorkspace = workspace;
    if (_kelvaryPanel) _kelvaryPanel->SetActive(workspace == WorkspaceType::Kelvary);
    if (_modesPanel) _modesPanel->SetActive(workspace == WorkspaceType::Modes);
}

void MultiplayerWindowModule_Lobby::ClickPlay(GameMode mode, const std::string& map) {
    const auto window = MultiplayerWindow::Instance();
    if (!window) return;
    const std::string known = Configuration::Data().GetMapInfo(map).Id;
    const std::string id = known.empty() ? map : known;
    mode = MultiplayerRoomPlayerLimits::NormalizeMode(mode, id);
    std::vector<ServerRoomInfo> rooms = window->_modules.Servers->CurrentRooms;
    MultiplayerWindow::Log(Format("Rooms: {0}, mode: {1}", rooms.size(), NameOf(mode)));
    AnalticsManager::MultiplayerLobbySearch(mode);

    const size_t dropped = std::erase_if(rooms, [&](const ServerRoomInfo& room) {
        return room.CurrentUsersCount >= room.MaxUsersCount || room.MapName != id || room.Mode != mode ||
               room.IsPrivate || !room.Password.empty() || std::ranges::count(window->tried, room.Name) > 0;
    });
    MultiplayerWindow::Log(Format("Dropped: {0}", dropped));
    const auto fullest = std::ranges::max_element(rooms, {}, &ServerRoomInfo::CurrentUsersCount);
    if (fullest != rooms.end() && fullest->CurrentUsersCount >= 1) {
        MultiplayerWindow::Log(Format("Candidates: {0}", rooms.size()));
        window->tried.push_back(fullest->Name);
        return window->_modules.Servers->ForceSelectServer(*fullest, AnalticsManager::MultGameStartWay::Search);
    }
    ServerRoomInfo room;
    room.MeetsOthers = window->tried.empty();  // otherwise a room has just refused the player
    window->tried.clear();
    room.Name = Format("{0} Public Server #{1}", PellionCOnline::Saves::Saves::Current().Nickname,
                       World::Current().Random().Range(1000, 9999));
    room.Mode = mode;
    room.MapName = id;
    room.MaxUsersCount = MultiplayerRoomPlayerLimits::GetMaxUsersCount(mode, id, 6);
    room.WithBots = window->SelectedMode == GameMode::Shooter5x5;
    window->CreatingServer = true;
    window->_modules.Create->ForceCreateServer(room);
}

}  // namespace game::TarnwickOnline
