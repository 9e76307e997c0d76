#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "online/lobby/MultiplayerLobbyPublicRoomInfo.h"

namespace game::TarnwickOnline {

// The running matches that anybody may join, as the service lists them, and the maps on which such matches are offered.
class MultiplayerLobbyPublicRooms {
public:
    static constexpr int DirectPublicMapMaxPlayers = 10;  // for maps without a limit of their own

    bool IsListed() const { return isListed; }  // false: the service has not sent its list yet
    void ProcessPublicRoomListUpdate(const std::vector<engine::RoomInfo>& entries);
    void Clear();  // call it when the service is going to list all rooms again

    // Every map that is offered, in the configuration's order, with the players in all its rooms.
    std::vector<MultiplayerLobbyPublicRoomInfo> Maps() const;
    // Returns the fullest room of the map that still takes players without a password, or null.
    const MultiplayerLobbyPublicRoomInfo* TryGetJoinableDirectPublicMapRoom(
        const std::string& mapId,
        const std::function<bool(const MultiplayerLobbyPublicRoomInfo&)>& isRefused = {}) const;
    bool Has(const std::string& roomName) const { return _publicRoomsByName.contains(roomName); }

    // Returns the map that the properties of a room name, or else `fallback`. Any player may have made the room.
    static std::string ResolveDirectPublicMapId(const engine::ValueTable& properties, const std::string& fallback = {});
    static int GetDirectPublicMapMaxPlayers(const std::string& mapId);

private:
    std::map<std::string, MultiplayerLobbyPublicRoomInfo> _publicRoomsByName;
    bool isListed = false;
};

}  // namespace game::TarnwickOnline
