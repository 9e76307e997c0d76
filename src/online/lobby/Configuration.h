#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Map.h"

namespace game::TarnwickOnline {

// What the menus know of a map.
struct MapInfoPreset {
    std::string Name;
    std::string Id;  // its scene
    Map::MapType Type = Map::MapType::BigCity;
    bool IsNew = false;
};

// The maps that the menus offer.
class Configuration {
public:
    // By its id, or else by the name of its type; an empty record for neither.
    static MapInfoPreset GetMapInfo(std::string_view id);
    static const std::vector<MapInfoPreset>& Maps();
};

}  // namespace game::TarnwickOnline
