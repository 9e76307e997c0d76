#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Value.h"

namespace game::TarnwickOnline {

// The names under which a lobby keeps what all its players share, and the codes of its events. Those of the match
// itself are in PropertiesKeys.
struct MultiplayerLobbyConstants {
    // --- Properties of the room ---
    static constexpr const char* SelectedMapRoomPropertyKey = "MapName";  // id of the map
    static constexpr const char* GameStartedRoomPropertyKey = "GameStarted";
    static constexpr const char* HostUserIdRoomPropertyKey = "HostUserId";  // for older games; see IsLobbyHost
    static constexpr const char* HostDisplayNameRoomPropertyKey = "HostName";
    static constexpr const char* InviteCodeRoomPropertyKey = "InviteCode";  // the room's name
    static constexpr const char* InviteRegionRoomPropertyKey = "InviteRegion";
    static constexpr const char* RoomKindRoomPropertyKey = "RoomKind";
    static constexpr const char* IsPrivateRoomPropertyKey = "IsPrivate";
    static constexpr const char* OccupiedPlotsRoomPropertyKey = "OccupiedPlots";          // JSON, of UserAndPlots
    static constexpr const char* OccupiedPlotAreasRoomPropertyKey = "OccupiedPlotAreas";  // the same

    // --- Properties of a player ---
    static constexpr const char* LobbySlotPropertyKey = "LobbySlot";  // his place, which the host gives him
    static constexpr const char* ReadyStatePlayerPropertyKey = "LobbyReady";
    static constexpr const char* RolePlayPlayerPropertiesKey = "PlayersPropertie";        // his houses, JSON
    static constexpr const char* RolePlayPlotAreaPlayerPropertyKey = "RolePlayPlotArea";  // -1: none
    // The last question for his plot that he has answered; -1: none.
    static constexpr const char* RolePlayPlotAreaReportIdPlayerPropertyKey = "RolePlayPlotAreaReportId";

    static constexpr const char* PlotAreaOwnerRoomPropertyPrefix = "PlotAreaOwner_";
    static constexpr const char* PlotAreaOwnerNameRoomPropertyPrefix = "PlotAreaOwnerName_";
    static constexpr const char* LobbyRoomKindValue = "PrivateLobby";

    // --- Events, all from the host ---
    static constexpr uint8_t StartGameEventCode = 121;                     // the map's id
    static constexpr uint8_t RequestRolePlayPlotAreaEventCode = 122;       // the question's number and the map's id
    static constexpr uint8_t KickRolePlayPlotAreaConflictEventCode = 123;  // why

    static constexpr const char* DefaultSelectedMapId = "Flatgrass";
    static constexpr int MaxSupportedLobbySlots = 5;
    static constexpr int InvalidLobbySlot = -1;
    static constexpr int CreateRoomRetryLimit = 5;
    static constexpr const char* DefaultLobbyPlayerPrefabPath = "MultiplayerLobbyPlayer";
    static constexpr char JoinCodePlaceholderCharacter = '*';

    static std::string GetPlotAreaOwnerRoomPropertyKey(int plotIndex);
    static std::string GetPlotAreaOwnerNameRoomPropertyKey(int plotIndex);

    // What the lists of rooms show of a lobby, and of a public room of a map.
    static const std::vector<engine::Value>& RoomPropertiesVisibleInLobby();
    static std::vector<engine::Value> BuildDirectPublicRoomPropertiesVisibleInLobby();
};

}  // namespace game::TarnwickOnline
