#include "online/lobby/MultiplayerWindowModule_Servers.h"

#include <algorithm>

#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"
#include "engine/ui/Text.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/lobby/MultiplayerWindowModule_Lobby.h"
#include "online/lobby/MultiplayerWindowPopup_Password.h"
#include "online/lobby/MultiplayerWindowServerItem.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

void MultiplayerWindowModule_Servers::Show() {
    MultiplayerWindowModuleCore::Show();
    std::vector<ServerRoomInfo> rooms;
    if (const NetCore* core = NetCore::Instance())
        for (const auto& [name, room] : core->RoomCache) rooms.push_back(room);
    RedrawServersList(rooms);
    const auto window = MultiplayerWindow::Instance();
    if (window->_lobbyMenu->gameObject.ActiveInHierarchy())
        AnalticsManager::MultiplayerServerListOpen();
    else
        AnalticsManager::MultiplayerServerListOpen(window->SelectedMode);
}

void MultiplayerWindowModule_Servers::RedrawServersList(const std::vector<ServerRoomInfo>& rooms) {
    const auto window = MultiplayerWindow::Instance();
    if (!window) return;
    CurrentRooms = rooms;
    shown.clear();
    const bool showsAll = window->_lobbyMenu->gameObject.ActiveInHierarchy();
    for (int i = 0; i < int(CurrentRooms.size()); ++i)
        if (showsAll || CurrentRooms[i].Mode == window->SelectedMode) shown.push_back(i);
    // There is no button for a new room until a mode is chosen.
    _emptyHint->GetComponent<Text>()->SetText(
        showsAll ? "Nobody is playing here yet.\nChoose a mode, and make the first room!"
                 : "Nobody is playing here yet.\nMake the first room!");
    isStale = true;
}

bool MultiplayerWindowModule_Servers::IsTouched() const {
    return std::ranges::any_of(rows, [](const auto& row) { return row.second->IsPressed(); });
}

void MultiplayerWindowModule_Servers::LateUpdate() {
    // A finger that has moved the list selects no room any more.
    const bool hasMoved = _itemsRoot->AnchoredPosition().y != shownFrom;
    if (hasMoved || (isStale && !IsTouched())) ArrangeRows();
}

void MultiplayerWindowModule_Servers::ArrangeRows() {
    isStale = false;
    const int count = int(shown.size());
    _itemsRoot->SetSizeDelta({0, RowStep * float(count)});
    _emptyHint->SetActive(shown.empty());
    const float view = _list->GetComponent<CanvasRect>()->Size().y;
    shownFrom = _itemsRoot->AnchoredPosition().y;
    const float top = std::clamp(shownFrom, 0.0f, std::max(0.0f, RowStep * float(count) - view));
    // One more row at both ends, for players who move the selection with keys.
    const int first = std::max(0, int(top / RowStep) - 1);
    const int last = std::min(count, int((top + view) / RowStep) + 2);

    std::map<std::string, Row> before = std::exchange(rows, {});
    for (int place = first; place < last; ++place) {
        const std::string& name = CurrentRooms[shown[place]].Name;
        if (auto row = before.extract(name)) rows.insert(std::move(row));
    }
    for (auto& [name, row] : before) {
        row->gameObject.SetActive(false);
        spareRows.push_back(row);
    }
    for (int place = first; place < last; ++place) {
        const ServerRoomInfo& room = CurrentRooms[shown[place]];
        Row& row = rows[room.Name];
        if (!row) row = NewRow();
        row->Set(room);
        row->SetBackgroundColor(_serverItemsColors[size_t(shown[place]) % 2]);
        row->GetComponent<CanvasRect>()->SetAnchoredPosition({0, -RowStep * float(place)});
    }
}

MultiplayerWindowModule_Servers::Row MultiplayerWindowModule_Servers::NewRow() {
    if (!spareRows.empty()) {
        const Row row = spareRows.back();
        spareRows.pop_back();
        row->gameObject.SetActive(true);
        return row;
    }
    static constexpr const char* prefab = "Prefabs/UI/MultiplayerWindowServerItem";
    return Row(Instantiate(*Resources().Load<GameObject>(prefab), &_itemsRoot->transform)
                   .GetComponent<MultiplayerWindowServerItem>());
}

void MultiplayerWindowModule_Servers::SelectServer(const ServerRoomInfo& room) {
    const auto join = [this](const ServerRoomInfo& chosen) {
        ForceSelectServer(chosen, AnalticsManager::MultGameStartWay::Server);
    };
    if (room.Password.empty())
        join(room);
    else
        MultiplayerWindow::Instance()->Popups.Password->Show(room, join);
}

void MultiplayerWindowModule_Servers::ForceSelectServer(const ServerRoomInfo& room,
                                                        AnalticsManager::MultGameStartWay way) {
    const Map::MapType map = Configuration::Data().GetMapInfo(room.MapName).Type;
    AnalticsManager::MultiplayerGameStart(room.Mode, way, room.CurrentUsersCount, room.IsPrivate, room.Name,
                                          NameOf(map));
    AnalticsManager::MultiplayerAction();
    const auto window = MultiplayerWindow::Instance();
    window->WaitForRoom();
    NetCore::LastSelectedRoom() = room;
    NetCore::LastSelectedRoomWay() = way;
    NetCore::Instance()->JoinRoom(
        room.Name, [window] { window->EnterRoom(); }, room.Password);
}

}  // namespace game::TarnwickOnline
