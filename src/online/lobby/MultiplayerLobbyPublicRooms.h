#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "online/lobby/MultiplayerLobbyPublicRoomInfo.h"

namespace game::TarnwickOnline {

// The running matches that anybody may join, as the service lists them, and the maps that are offered for it.
class MultiplayerLobbyPublicRooms {
public:
    static constexpr int DirectPublicMapMaxPlayers = 10;  // on maps that have no number of their own

    bool IsListed() const { return isListed; }  // false: the service has not told its rooms yet
    void ProcessPublicRoomListUpdate(const std::vector<engine::RoomInfo>& entries);
    void Clear();  // all rooms follow

    // Every map that is offered, in the configuration's order, with the players in all its rooms.
    std::vector<MultiplayerLobbyPublicRoomInfo> Maps() const;
    // The fullest room of the map that still takes players without a password; null: there is none.
    const MultiplayerLobbyPublicRoomInfo* TryGetJoinableDirectPublicMapRoom(
        const std::string& mapId,
        const std::function<bool(const MultiplayerLobbyPublicRoomInfo&)>& isRefused = {}) const;
    bool Has(const std::string& roomName) const { return _publicRoomsByName.contains(roomName); }

    // The map of a room that anybody may have made.
    static std::string ResolveDirectPublicMapId(const engine::ValueTable& properties, const std::string& fallback = {});
    static int GetDirectPublicMapMaxPlayers(const std::string& mapId);

private:
    std::map<std::string, MultiplayerLobbyPublicRoomInfo> _publicRoomsByName;
    bool isListed = false;
};

}  // namespace game::TarnwickOnline
