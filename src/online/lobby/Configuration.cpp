#include "online/lobby/Configuration.h"

#include <algorithm>

#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"

namespace game::TarnwickOnline {

const Configuration& Configuration::Data() {
    using enum Map::MapType;
    using Mode = GameMode;
    static const std::vector<GameMode> battles{Mode::Shooter5x5, Mode::KillOrDie};  // with places for teams and bosses
    static Configuration data{{
        {"Flatgrass", "Flatgrass", Flatgrass, battles},
        {"Big City", "BigCity", BigCity, battles, {}, true},
        {"Harbour City", "BigCity2", BigCity2},
        {"The Train", "TheTrain", TheTrain},
        {"Bear Works", "BearsConstruct", BearsConstruct},
        {"Circus", "DovurEdad", DovurEdad},
        {"School", "School", School, battles},
        {"Bear Land", "Bears_Online", Bears_Online},
        {"Grand Hotel", "Hotel", Hotel},
        // Choosing one of these two maps also chooses its mode: see MultiplayerRoomPlayerLimits::NormalizeMode.
        {"Soccer Cup", "SoccerPlay", SoccerPlay, {Mode::Soccer}, {Mode::FreeMode, Mode::BuildBattle}, true},
        {"Role-Play City", "Rp_City", Rp_City, {Mode::RolePlay}, {Mode::BuildBattle}, true},
        {"Owl Meadow", "SquidGame", SquidGame, {Mode::SquidGame}, {}, true},
        {"Singing Stage", "SprankMod", SprankMod, {Mode::SprankMode}, {}, true},
        {"Galaxy", "Galaxy_Online", Galaxy_Online, {}, {}, true},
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

bool MapInfoPreset::IsOfferedIn(GameMode mode) const {
    const ModeOffer* offer = OfferOf(mode);
    if (!offer) return false;
    return offer->onOpenMaps ? !std::ranges::count(HideInModes, mode) : std::ranges::count(OwnModes, mode) > 0;
}

}  // namespace game::TarnwickOnline
