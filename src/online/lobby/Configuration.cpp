#include "online/lobby/Configuration.h"

namespace game::TarnwickOnline {

const std::vector<MapInfoPreset>& Configuration::Maps() {
    static const std::vector<MapInfoPreset> maps{
        {"Flatgrass", "Flatgrass", Map::MapType::Flatgrass},
        {"Big City", "BigCity", Map::MapType::BigCity, true},
        {"Lonegrass", "Lonegrass", Map::MapType::Lonegrass},
        {"Harbour City", "BigCity2", Map::MapType::BigCity2},
        {"The Train", "TheTrain", Map::MapType::Flatgrass},
        {"Bear Works", "BearsConstruct", Map::MapType::BearsConstruct},
        {"Circus", "DovurEdad", Map::MapType::DovurEdad},
        {"Fireworks in Space", "BearsFireworks", Map::MapType::BearsFireworks},
        {"School", "School", Map::MapType::School},
        {"Portal Hotel", "HotelPortals", Map::MapType::HotelPortals},
        {"Grand Hotel", "Hotel", Map::MapType::Flatgrass, false, true},
        {"Building Room", "KelvaryRoom", Map::MapType::KelvaryRoom},
    };
    return maps;
}

MapInfoPreset Configuration::GetMapInfo(std::string_view id) {
    for (const MapInfoPreset& map : Maps())
        if (map.Id == id) return map;
    for (const MapInfoPreset& map : Maps())
        if (NameOf(map.Type) == id) return map;
    return {};
}

}  // namespace game::TarnwickOnline
