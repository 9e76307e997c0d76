#include "online/lobby/MultiplayerRoomPlayerLimits.h"

#include "online/lobby/Configuration.h"

namespace game::TarnwickOnline {

bool MultiplayerRoomPlayerLimits::IsSoccerRoom(GameMode mode, std::string_view mapName) {
    return mode == GameMode::Soccer || mapName == "SoccerPlay" ||
           Configuration::Data().GetMapInfo(mapName).Type == Map::MapType::SoccerPlay;
}

bool MultiplayerRoomPlayerLimits::IsRolePlayRoom(GameMode mode, std::string_view mapName) {
    return mode == GameMode::RolePlay || mapName == "Rp_City" || mapName == "RP_City" ||
           Configuration::Data().GetMapInfo(mapName).Type == Map::MapType::Rp_City;
}

GameMode MultiplayerRoomPlayerLimits::NormalizeMode(GameMode mode, std::string_view mapName) {
    if (IsSoccerRoom(mode, mapName)) return GameMode::Soccer;
    return IsRolePlayRoom(mode, mapName) ? GameMode::RolePlay : mode;
}

int MultiplayerRoomPlayerLimits::GetMaxUsersCount(GameMode mode, std::string_view mapName, int fallbackMaxUsers) {
    return IsSoccerRoom(mode, mapName) || IsRolePlayRoom(mode, mapName) ? 10 : fallbackMaxUsers;
}

}  // namespace game::TarnwickOnline
