#include "online/lobby/Configuration.h"

namespace game::TarnwickOnline {

const std::vector<MapInfoPreset>& Configuration::Maps() {
    static const std::vector<MapInfoPreset> maps{
        {"Flatgrass", "Flatgrass", Map::MapType::Flatgrass},
        {"Big City", "BigCity", Map::MapType::BigCity, true},
    };
    return maps;
}

MapInfoPreset Configuration::GetMapInfo(std::string_view id) {
    for (const MapInfoPreset& map : Maps())
        if (map.Id == id) return map;
    for (const MapInfoPreset& map : Maps())
        if (Map::NameOf(map.Type) == id) return map;
    return {};
}

}  // namespace game::TarnwickOnline
