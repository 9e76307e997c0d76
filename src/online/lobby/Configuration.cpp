#include "online/lobby/Configuration.h"

#include <algorithm>

#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"

namespace game::TarnwickOnline {

const Configuration& Configuration::Data() {
    using enum Map::MapType;
    // These modes need more than open ground: a pitch, a city, places for teams or bosses.
    static const std::vector<GameMode> special{GameMode::Shooter5x5, GameMode::KillOrDie, GameMode::SquidGame,
                                               GameMode::SprankMode, GameMode::RolePlay,  GameMode::Soccer};
    // Whoever chooses the pitch plays soccer on it.
    static const std::vector<GameMode> others{GameMode::FreeMode,  GameMode::BuildBattle, GameMode::Shooter5x5,
                                              GameMode::KillOrDie, GameMode::SquidGame,   GameMode::SprankMode,
                                              GameMode::RolePlay};
    // And who chooses the city has a profession there.
    static const std::vector<GameMode> notRoles{GameMode::BuildBattle, GameMode::Shooter5x5, GameMode::KillOrDie,
                                                GameMode::SquidGame,   GameMode::SprankMode, GameMode::Soccer};
    // Some have places for teams and bosses.
    static const std::vector<GameMode> withBattles{GameMode::SquidGame, GameMode::SprankMode, GameMode::RolePlay,
                                                   GameMode::Soccer};
    // Who moves while the doll looks is out, whatever else is played there.
    static const std::vector<GameMode> notWithDoll{GameMode::Shooter5x5, GameMode::KillOrDie, GameMode::SprankMode,
                                                   GameMode::RolePlay, GameMode::Soccer};
    static const std::vector<GameMode> withFigures{GameMode::Shooter5x5, GameMode::KillOrDie, GameMode::SquidGame,
                                                   GameMode::RolePlay, GameMode::Soccer};
    static Configuration data{{
        {"Flatgrass", "Flatgrass", Flatgrass, withBattles},
        {"Big City", "BigCity", BigCity, withBattles, true},
        {"Harbour City", "BigCity2", BigCity2, special},
        {"The Train", "TheTrain", TheTrain, special},
        {"Bear Works", "BearsConstruct", BearsConstruct, special},
        {"Circus", "DovurEdad", DovurEdad, special},
        {"School", "School", School, withBattles},
        {"Bear Land", "Bears_Online", Bears_Online, special},
        {"Grand Hotel", "Hotel", Hotel, special},
        {"Soccer Cup", "SoccerPlay", SoccerPlay, others, true},
        {"Role-Play City", "Rp_City", Rp_City, notRoles, true},
        {"Owl Meadow", "SquidGame", SquidGame, notWithDoll, true},
        {"Singing Stage", "SprankMod", SprankMod, withFigures, true},
        {"Galaxy", "Galaxy_Online", Galaxy_Online, special, true},
    }};
    return data;
}

MapInfoPreset Configuration::GetMapInfo(Map::MapType type) const {
    const auto found = std::ranges::find(Maps, type, &MapInfoPreset::Type);
    return found == Maps.end() ? MapInfoPreset() : *found;
}

MapInfoPreset Configuration::GetMapInfo(std::string_view id) const {
    const auto found = std::ranges::find(Maps, id, &MapInfoPreset::Id);
    if (found != Maps.end()) return *found;
    const auto type = EnumFromName<Map::MapType>(id);
    return type ? GetMapInfo(*type) : MapInfoPreset();
}

std::string Configuration::GetSceneId(Map::MapType type) const {
    const std::string id = GetMapInfo(type).Id;
    return id.empty() ? std::string(NameOf(type)) : id;
}

TextureRef MapInfoPreset::Preview() const { return Resources().Load<Texture>("maps/pictures/" + Id); }

bool MapInfoPreset::IsOfferedIn(GameMode mode) const { return std::ranges::count(HideInModes, mode) == 0; }

}  // namespace game::TarnwickOnline
