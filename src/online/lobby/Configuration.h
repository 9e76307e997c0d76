#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "scene/Map.h"

namespace game::TarnwickOnline {

// What the menus know of a map.
struct MapInfoPreset {
    std::string Name;
    std::string Id;  // its scene
    Map::MapType Type = Map::MapType::BigCity;
    bool IsNew = false;
    bool InRoomsOnly = false;  // the menu has no tile for it
};

// The maps that the game has.
class Configuration {
public:
    // What a player of a room can pick up.
    enum class LootType {
        AutoRifle_0,
        Jetpack,
        Knife_0,
        Launcher_0,
        Pistol_0,
        Sniper_0,
        Shotgun_0,
        WaterHose_0,
        Shocker,
        None = 999
    };

    // By its id, or else by the name of its type; an empty record for neither.
    static MapInfoPreset GetMapInfo(std::string_view id);
    static const std::vector<MapInfoPreset>& Maps();
};

}  // namespace game::TarnwickOnline
