#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Value.h"

namespace game::TarnwickOnline {

// Keys of the properties that all players of a lobby share, and the codes of its events. Those of the match itself are
// in PropertiesKeys.
struct MultiplayerLobbyConstants {
    // --- Properties of the room ---
    static constexpr const char* SelectedMapRoomPropertyKey = "MapName";  // id of the map
    static constexpr const char* GameStartedRoomPropertyKey = "GameStarted";
    // Only read by older versions of the game; see IsLobbyHost.
    static constexpr const char* HostUserIdRoomPropertyKey = "HostUserId";
    static constexpr const char* HostDisplayNameRoomPropertyKey = "HostName";
    static constexpr const char* InviteCodeRoomPropertyKey = "InviteCode";  // the same as the room's name
    static constexpr const char* InviteRegionRoomPropertyKey = "InviteRegion";
    static constexpr const char* RoomKindRoomPropertyKey = "RoomKind";
    static constexpr const char* IsPrivateRoomPropertyKey = "IsPrivate";
    static constexpr const char* OccupiedPlotsRoomPropertyKey = "OccupiedPlots";  // list of UserAndPlots, as JSON
    // List of UserAndPlots, as JSON.
    static constexpr const char* OccupiedPlotAreasRoomPropertyKey = "OccupiedPlotAreas";

    // --- Properties of a player ---
    static constexpr const char* LobbySlotPropertyKey = "LobbySlot";  // place on the stage, which the host assigns
    static constexpr const char* ReadyStatePlayerPropertyKey = "LobbyReady";
    static constexpr const char* RolePlayPlayerPropertiesKey = "PlayersPropertie";  // the player's houses, as JSON
    static constexpr const char* RolePlayPlotAreaPlayerPropertyKey = "RolePlayPlotArea";  // -1: none
    // Number of the host's last question for the player's plot that this player has answered; -1: none.
    static constexpr const char* RolePlayPlotAreaReportIdPlayerPropertyKey = "RolePlayPlotAreaReportId";

    static constexpr const char* PlotAreaOwnerRoomPropertyPrefix = "PlotAreaOwner_";
    static constexpr const char* PlotAreaOwnerNameRoomPropertyPrefix = "PlotAreaOwnerName_";
    static constexpr const char* LobbyRoomKindValue = "PrivateLobby";

    // --- Events, all sent by the host, and their data ---
    static constexpr uint8_t StartGameEventCode = 121;                     // the map's id
    static constexpr uint8_t RequestRolePlayPlotAreaEventCode = 122;       // the question's number and the map's id
    static constexpr uint8_t KickRolePlayPlotAreaConflictEventCode = 123;  // the reason

    static constexpr const char* DefaultSelectedMapId = "Flatgrass";
    static constexpr int MaxSupportedLobbySlots = 5;
    static constexpr int InvalidLobbySlot = -1;
    static constexpr int CreateRoomRetryLimit = 5;
    static constexpr const char* DefaultLobbyPlayerPrefabPath = "MultiplayerLobbyPlayer";
    static constexpr char JoinCodePlaceholderCharacter = '*';

    static std::string GetPlotAreaOwnerRoomPropertyKey(int plotIndex);
    static std::string GetPlotAreaOwnerNameRoomPropertyKey(int plotIndex);

    // Keys of the properties that lists of rooms contain, for a lobby and for a public room of a map.
    static const std::vector<engine::Value>& RoomPropertiesVisibleInLobby();
    static std::vector<engine::Value> BuildDirectPublicRoomPropertiesVisibleInLobby();
};

}  // namespace game::TarnwickOnline
