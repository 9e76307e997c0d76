#pragma once

#include <string>
#include <string_view>

#include "engine/base/Static.h"

namespace game {

// Where the player is, as all reports about maps say it.
class GlobalStates {
public:
    // "Menu", the map, or "Multiplayer_" and the map of a room.
    static inline Static<std::string> CURRENT_MAP;

    static void SetCurrentMap(std::string mapName) { CURRENT_MAP = std::move(mapName); }
    static void SetCurrentMultiplayerMap(std::string_view mapName) { SetCurrentMap(GetMultiplayerMapName(mapName)); }
    static std::string GetMultiplayerMapName(std::string_view mapName);
    // The same; in a room that was entered past the menus it is that of the room.
    static std::string GetAnalyticsMapName();
};

}  // namespace game
