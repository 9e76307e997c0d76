#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/LootType.h"
#include "engine/render/Texture.h"
#include "online/lobby/GameMode.h"
#include "online/play/Map.h"

namespace game::TarnwickOnline {

// A map on which rooms can play.
struct MapInfoPreset {
    std::string Name;
    std::string Id;  // name of the map's scene
    Map::MapType Type = Map::MapType::Galaxy_Online;
    std::vector<GameMode> OwnModes = {};     // special modes that can be played on this map
    std::vector<GameMode> HideInModes = {};  // modes for all open maps that are not offered on this one
    bool IsNew = false;
    bool IsAd = false;

    TextureRef Preview() const;
    bool IsOfferedIn(GameMode mode) const;
};

// The maps for rooms. Those for playing alone are in menu/MenuMaps.h.
class Configuration {
public:
    using LootType = TarnwickOnline::LootType;

    static const Configuration& Data();

    std::vector<MapInfoPreset> Maps;

    // Returns an empty record for a map that rooms do not have.
    MapInfoPreset GetMapInfo(Map::MapType type) const;
    // Finds a map by its id, or else by the name of its type.
    MapInfoPreset GetMapInfo(std::string_view id) const;
    std::string GetSceneId(Map::MapType type) const;
};

}  // namespace game::TarnwickOnline
