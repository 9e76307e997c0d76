#pragma once

#include <string>
#include <string_view>

#include "engine/base/Static.h"

namespace game {

// Where the player is, under the name that all analytics events about maps use.
class GlobalStates {
public:
    // "Menu", the name of the map, or "Multiplayer_" and the name of a room's map.
    static inline Static<std::string> CURRENT_MAP;

    static void SetCurrentMap(std::string mapName) { CURRENT_MAP = std::move(mapName); }
    static void SetCurrentMultiplayerMap(std::string_view mapName) { SetCurrentMap(GetMultiplayerMapName(mapName)); }
    static std::string GetMultiplayerMapName(std::string_view mapName);
    // Returns CURRENT_MAP. If the player came into a room without the menus, it returns the name for that room's map.
    static std::string GetAnalyticsMapName();
};

}  // namespace game
