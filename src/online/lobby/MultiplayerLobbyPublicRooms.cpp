#include "online/lobby/MultiplayerLobbyPublicRooms.h"

#include <algorithm>

#include "core/Format.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/Configuration.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyPlayerPropertyUtility.h"
#include "online/lobby/MultiplayerLobbyRealtimeUtility.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/session/PropertiesKeys.h"

namespace game::TarnwickOnline {

using Keys = MultiplayerLobbyConstants;
using PublicRoom = MultiplayerLobbyPublicRoomInfo;

namespace {

bool IsTrue(const ValueTable& properties, const char* key) {
    return MultiplayerLobbyRealtimeUtility::TryConvertToBool(properties.Get<Value>(key)).value_or(false);
}

// A lobby whose players are not ready yet.
bool IsWaitingMultiplayerLobbyRoom(const ValueTable& properties) {
    return properties.Get<std::string>(Keys::RoomKindRoomPropertyKey) == Keys::LobbyRoomKindValue &&
           !IsTrue(properties, Keys::GameStartedRoomPropertyKey);
}

bool HasPlace(const PublicRoom& room) {
    const int cap = MultiplayerLobbyPublicRooms::GetDirectPublicMapMaxPlayers(room.MapId);
    return room.PlayerCount < std::min(cap, room.MaxPlayers) && !room.RoomInfo.hasPassword;
}

}  // namespace

void MultiplayerLobbyPublicRooms::ProcessPublicRoomListUpdate(const std::vector<RoomInfo>& entries) {
    isListed = true;
    for (const RoomInfo& entry : entries) {
        if (entry.removed || IsTrue(entry.properties, Keys::IsPrivateRoomPropertyKey) ||
            IsWaitingMultiplayerLobbyRoom(entry.properties)) {
            _publicRoomsByName.erase(entry.name);
            continue;
        }
        PublicRoom& room = _publicRoomsByName[entry.name];
        room.RoomName = entry.name;
        room.DisplayName = room.MapId = ResolveDirectPublicMapId(entry.properties);
        room.RegionToken = Realtime().CurrentRegion();
        room.PlayerCount = std::max(entry.players > 0 ? entry.players : room.PlayerCount, 1);
        room.MaxPlayers = entry.capacity > 0 ? entry.capacity : DirectPublicMapMaxPlayers;
        room.RoomInfo = entry;
    }
    Log::Info(Format("Multiplayer lobby public rooms updated. Count: {0}", _publicRoomsByName.size()));
}

void MultiplayerLobbyPublicRooms::Clear() {
    _publicRoomsByName.clear();
    isListed = false;
}

std::vector<PublicRoom> MultiplayerLobbyPublicRooms::Maps() const {
    std::vector<PublicRoom> maps;
    for (const MapInfoPreset& map : Configuration::Data().Maps) {
        if (!map.IsOfferedIn(GameMode::KelvaryMod)) continue;
        const PublicRoom* room = TryGetJoinableDirectPublicMapRoom(map.Id);
        PublicRoom& entry = maps.emplace_back(room ? *room : PublicRoom());
        entry.DisplayName = map.Name;
        entry.MapId = map.Id;
        entry.MaxPlayers = GetDirectPublicMapMaxPlayers(map.Id);
        entry.PlayerCount = 0;
        for (const auto& [name, each] : _publicRoomsByName)
            if (each.MapId == map.Id) entry.PlayerCount += each.PlayerCount;
    }
    return maps;
}

const PublicRoom* MultiplayerLobbyPublicRooms::TryGetJoinableDirectPublicMapRoom(
    const std::string& mapId, const std::function<bool(const PublicRoom&)>& isRefused) const {
    const PublicRoom* fullest = nullptr;
    for (const auto& [name, room] : _publicRoomsByName)
        if (room.MapId == mapId && HasPlace(room) && (!fullest || room.PlayerCount > fullest->PlayerCount) &&
            !(isRefused && isRefused(room)))
            fullest = &room;
    return fullest;
}

std::string MultiplayerLobbyPublicRooms::ResolveDirectPublicMapId(const ValueTable& properties,
                                                                  const std::string& fallback) {
    for (const char* key :
         {Keys::SelectedMapRoomPropertyKey, PropertiesKeys::SceneNameKey, PropertiesKeys::CustomSceneName})
        if (const auto map = MultiplayerLobbyPlayerPropertyUtility::TryGetRoomStringProperty(properties, key))
            return *map;
    return fallback.empty() ? Keys::DefaultSelectedMapId : fallback;
}

int MultiplayerLobbyPublicRooms::GetDirectPublicMapMaxPlayers(const std::string& mapId) {
    return MultiplayerRoomPlayerLimits::GetMaxUsersCount(GameMode::KelvaryMod, mapId, DirectPublicMapMaxPlayers);
}

}  // namespace game::TarnwickOnline
