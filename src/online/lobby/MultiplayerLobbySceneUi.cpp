#include "online/lobby/MultiplayerLobbySceneUi.h"

#include <algorithm>

#include "online/lobby/MultiplayerLobbyManager.h"
#include "online/lobby/MultiplayerLobbyPublicRoomItemView.h"

namespace game::TarnwickOnline {

void MultiplayerLobbySceneUi::Bind(MultiplayerLobbyManager& manager) {
    if (_manager && _readyButton) _readyButton->OnClick.RemoveAll(*_manager);
    _manager = manager;
    if (_readyButton) _readyButton->OnClick.Add(manager, &MultiplayerLobbyManager::ToggleLocalPlayerReadyState);
}

void MultiplayerLobbySceneUi::RefreshRoomState(bool isInRoom, bool isReady) {
    if (_connecting) _connecting->SetActive(!isInRoom);
    if (_invitation) _invitation->SetActive(isInRoom);
    if (_readyButton) _readyButton->gameObject.SetActive(isInRoom);
    if (_readyCheckIcon) _readyCheckIcon->SetActive(isReady);
}

void MultiplayerLobbySceneUi::RefreshRoomPrivacy(bool isPrivate) {
    if (_privateRoomIcon) _privateRoomIcon->SetActive(isPrivate);
}

void MultiplayerLobbySceneUi::RedrawPublicRooms(const std::vector<MultiplayerLobbyPublicRoomInfo>& rooms) {
    using Item = MultiplayerLobbyPublicRoomItemView;
    if (_emptyPublicRoomsState) _emptyPublicRoomsState->SetActive(rooms.empty());
    if (!_publicRoomsRoot || !_publicRoomItemPrefab) return;
    std::vector<Ref<Item>> before = std::exchange(_activeItems, {});
    const auto join = [this](const MultiplayerLobbyPublicRoomInfo& room) {
        if (_manager) _manager->JoinPublicRoom(room);
    };
    for (int i = 0; i < int(rooms.size()); ++i) {
        const auto same = std::ranges::find_if(before, [&](const Ref<Item>& item) {
            return item->MapId() == rooms[i].MapId &&
                   (!rooms[i].MapId.empty() || item->RoomName() == rooms[i].RoomName);
        });
        Ref<Item> item;
        if (same != before.end()) {
            item = *same;
            before.erase(same);
        } else {
            item = Instantiate(*_publicRoomItemPrefab, _publicRoomsRoot.Get()).GetComponent<Item>();
        }
        if (item->transform.SiblingIndex() != i) item->transform.SetSiblingIndex(i);
        item->Set(rooms[i], join);
        _activeItems.push_back(item);
    }
    for (const Ref<Item>& gone : before) Destroy(gone->gameObject);
}

}  // namespace game::TarnwickOnline
