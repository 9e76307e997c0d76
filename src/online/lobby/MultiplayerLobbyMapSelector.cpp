#include "online/lobby/MultiplayerLobbyMapSelector.h"

#include <algorithm>

#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyManager.h"
#include "online/lobby/MultiplayerLobbyPlayerPropertyUtility.h"
#include "online/lobby/MultiplayerLobbyRealtimeUtility.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/session/NetCore.h"
#include "online/session/PropertiesKeys.h"

namespace game::TarnwickOnline {

using Keys = MultiplayerLobbyConstants;

namespace {

constexpr const char* mapKeys[] = {Keys::SelectedMapRoomPropertyKey, PropertiesKeys::SceneNameKey,
                                   PropertiesKeys::CustomSceneName};

// The map that the room's properties name; empty outside a room, and if they name none.
std::string MapOfRoom() {
    const Room* room = Realtime().CurrentRoom();
    if (!room) return {};
    for (const char* key : mapKeys)
        if (const auto map = MultiplayerLobbyPlayerPropertyUtility::TryGetRoomStringProperty(room->Properties(), key))
            return *map;
    return {};
}

void WriteMap(const std::string& mapId) {
    ValueTable changes;
    for (const char* key : mapKeys) changes.Set(key, mapId);
    Realtime().CurrentRoom()->SetProperties(changes);
}

}  // namespace

std::string MultiplayerLobbyMapSelector::ResolveSelectedMapId() {
    if (const std::string map = MapOfRoom(); !map.empty()) return map;
    if (const std::string& map = NetCore::LastSelectedRoom().MapName; !map.empty()) return map;
    const auto& maps = Configuration::Data().Maps;
    const bool hasDefault = std::ranges::count(maps, Keys::DefaultSelectedMapId, &MapInfoPreset::Id) > 0;
    return hasDefault || maps.empty() ? Keys::DefaultSelectedMapId : maps.front().Id;
}

void MultiplayerLobbyMapSelector::RefreshAll() {
    CacheMaps();
    EnsureRoomMapInitialized();
    if (_activeItems.size() != _cachedMaps.size()) RebuildMapItems();
    RefreshVisualStates(ResolveSelectedMapId());
    if (_mapListRoot) _mapListRoot->SetActive(!_activeItems.empty());
}

// Always offers the maps of the mode in which lobbies play. Soccer and role-play come from their maps, so the host can
// choose another map after them.
void MultiplayerLobbyMapSelector::CacheMaps() {
    const std::vector<MapInfoPreset>& all = Configuration::Data().Maps;
    std::vector<MapInfoPreset> offered;
    std::ranges::copy_if(all, std::back_inserter(offered),
                         [](const auto& map) { return map.IsOfferedIn(GameMode::KelvaryMod); });
    if (offered.empty()) offered = all;
    if (!std::ranges::equal(offered, _cachedMaps, {}, &MapInfoPreset::Id, &MapInfoPreset::Id)) {
        _cachedMaps = std::move(offered);
        RebuildMapItems();
    }
}

bool MultiplayerLobbyMapSelector::IsOffered(const std::string& mapId) const {
    return std::ranges::count(_cachedMaps, mapId, &MapInfoPreset::Id) > 0;
}

std::string MultiplayerLobbyMapSelector::DefaultMapId() const {
    return IsOffered(Keys::DefaultSelectedMapId) || _cachedMaps.empty() ? Keys::DefaultSelectedMapId
                                                                        : _cachedMaps.front().Id;
}

void MultiplayerLobbyMapSelector::EnsureRoomMapInitialized() {
    const std::string map = MapOfRoom();
    if (IsOffered(map)) return SyncSelectedMapToNetCore(map);
    SyncSelectedMapToNetCore({});
    if (Realtime().InRoom() && Realtime().IsHost()) WriteMap(DefaultMapId());
}

void MultiplayerLobbyMapSelector::RebuildMapItems() {
    for (const auto& item : _activeItems)
        if (item) Destroy(item->gameObject);
    _activeItems.clear();
    shownMap.clear();
    if (!_contentRoot || !_itemPrefab) return;
    for (const MapInfoPreset& map : _cachedMaps) {
        auto& item =
            *Instantiate(*_itemPrefab, _contentRoot.Get()).GetComponent<MultiplayerLobbyMapSelectionItemView>();
        item.gameObject.name = "MapPreviewBorder_" + map.Id;
        item._visualConfig = _visualConfig;
        item.Bind(map, [this, id = map.Id] { TrySelectMap(id); });
        _activeItems.emplace_back(item);
    }
}

void MultiplayerLobbyMapSelector::RefreshVisualStates(const std::string& selected) {
    using State = MultiplayerLobbyMapSelectionItemView::VisualState;
    const bool mayChoose = !Realtime().InRoom() || Realtime().IsHost();
    for (const auto& item : _activeItems) {
        const bool isSelected = item->MapId() == selected;
        item->ApplyState(isSelected ? State::Selected : mayChoose ? State::Normal : State::Disabled, mayChoose);
        if (!isSelected || !_scroll || std::exchange(shownMap, selected) == selected) continue;
        scrolling.Stop();
        scrolling = StartRoutine(ScrollTo(item));
    }
    if (!_activeItems.empty()) SyncSelectedMapToNetCore(selected);
}

// Shows the host's choice to the others even if it is at the far end of the row. Waits until the row is on the screen.
Routine MultiplayerLobbyMapSelector::ScrollTo(Ref<MultiplayerLobbyMapSelectionItemView> item) {
    co_await Until([item] { return !item || item->gameObject.ActiveInHierarchy(); });
    for (int frame = 0; frame < 2; ++frame) co_await NextFrame();
    if (item) _scroll->Show(*item->GetComponent<CanvasRect>());
}

void MultiplayerLobbyMapSelector::TrySelectMap(const std::string& mapId) {
    Log::Info("[MultLobby] TrySelectMap " + mapId);
    if (!IsOffered(mapId)) return;
    if (Realtime().InRoom()) {
        if (!Realtime().IsHost()) return;
        // The record has the last tap at once, the room only when the server has answered.
        if (NetCore::LastSelectedRoom().MapName != mapId) {
            WriteMap(mapId);
            if (auto* lobby = MultiplayerLobbyManager::Instance()) lobby->ApplyCurrentSelectedMapRoomCapacity(mapId);
        }
    }
    RefreshVisualStates(mapId);
}

void MultiplayerLobbyMapSelector::OnRoomProperties(const ValueTable& changed) {
    if (std::ranges::any_of(mapKeys, [&](const char* key) { return changed.Has(key); })) RefreshAll();
}

void MultiplayerLobbyMapSelector::FollowRoom() {
    SyncSelectedMapToNetCore(MapOfRoom());
    RefreshVisualStates(ResolveSelectedMapId());
}

void MultiplayerLobbyMapSelector::SyncSelectedMapToNetCore(std::string mapId) const {
    using Limits = MultiplayerRoomPlayerLimits;
    if (mapId.empty()) mapId = DefaultMapId();
    ServerRoomInfo& record = NetCore::LastSelectedRoom();
    const Room* room = Realtime().CurrentRoom();
    record.MapName = mapId;
    record.Mode = Limits::NormalizeMode(GameMode::KelvaryMod, mapId);
    record.MaxUsersCount = Limits::GetMaxUsersCount(record.Mode, mapId, room ? room->Capacity() : record.MaxUsersCount);
    record.RoomInfo = {};
    if (!room) return;
    record.Name = room->Name();
    record.CurrentUsersCount = room->PlayerCount();
    const auto isPrivate =
        MultiplayerLobbyRealtimeUtility::TryConvertToBool(room->Get<Value>(Keys::IsPrivateRoomPropertyKey));
    record.IsPrivate = isPrivate.value_or(record.IsPrivate);
}

}  // namespace game::TarnwickOnline
