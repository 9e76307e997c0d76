#include "online/lobby/MultiplayerLobbyConstants.h"

namespace game::TarnwickOnline {

std::string MultiplayerLobbyConstants::GetPlotAreaOwnerRoomPropertyKey(int plotIndex) {
    return PlotAreaOwnerRoomPropertyPrefix + std::to_string(plotIndex);
}

std::string MultiplayerLobbyConstants::GetPlotAreaOwnerNameRoomPropertyKey(int plotIndex) {
    return PlotAreaOwnerNameRoomPropertyPrefix + std::to_string(plotIndex);
}

const std::vector<Value>& MultiplayerLobbyConstants::RoomPropertiesVisibleInLobby() {
    static const std::vector<Value> keys{"HostName",          "InviteCode",  "InviteRegion", "RoomKind",
                                         "IsPrivate",         "GameStarted", "MapName",      "OccupiedPlots",
                                         "OccupiedPlotAreas", "rLn",         "rCsn"};
    return keys;
}

std::vector<Value> MultiplayerLobbyConstants::BuildDirectPublicRoomPropertiesVisibleInLobby() {
    constexpr int plots = 10;
    std::vector<Value> keys{"IsPrivate", "MapName", "GameMode",      "Password",          "rWb",        "WithBots",
                            "rLn",       "rCsn",    "OccupiedPlots", "OccupiedPlotAreas", "GameStarted"};
    for (int plot = 0; plot < plots; ++plot) {
        keys.push_back(GetPlotAreaOwnerRoomPropertyKey(plot));
        keys.push_back(GetPlotAreaOwnerNameRoomPropertyKey(plot));
    }
    return keys;
}

}  // namespace game::TarnwickOnline
