#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Texture.h"
#include "online/lobby/GameMode.h"
#include "online/play/Map.h"
#include "weapons/LootType.h"

namespace game::TarnwickOnline {

// A map that rooms are played on.
struct MapInfoPreset {
    std::string Name;
    std::string Id;  // its scene
    Map::MapType Type = Map::MapType::Galaxy_Online;
    std::vector<GameMode> OwnModes = {};     // modes that need a special map, such as this one
    std::vector<GameMode> HideInModes = {};  // of those for open maps, in which it is not offered
    bool IsNew = false;
    bool IsAd = false;

    TextureRef Preview() const;
    bool IsOfferedIn(GameMode mode) const;
};

// What rooms can be. The maps that one plays alone are in menu/MenuMaps.h.
class Configuration {
public:
    using LootType = TarnwickOnline::LootType;

    static const Configuration& Data();

    std::vector<MapInfoPreset> Maps;

    // An empty record for a map that rooms do not have.
    MapInfoPreset GetMapInfo(Map::MapType type) const;
    // By its id, or else by the name of its type.
    MapInfoPreset GetMapInfo(std::string_view id) const;
    std::string GetSceneId(Map::MapType type) const;
};

}  // namespace game::TarnwickOnline
