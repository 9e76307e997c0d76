#include "online/lobby/GameMode.h"

#include <algorithm>
#include <set>

#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"

namespace game {

// Maps that name a mode do so in Configuration.cpp.
static constexpr ModeOffer offers[] = {
    {GameMode::FreeMode, "Free Mode", "green", "Flatgrass", true},
    {GameMode::BuildBattle, "Build Battle", "orange", "BearsConstruct", true},
    {GameMode::KelvaryMod, "Kelvary Mod", "purple", "BigCity", true},
    {GameMode::Shooter5x5, "Shooter 5x5", "blue", "School"},
    {GameMode::KillOrDie, "Kill Or Die", "red", "DovurEdad"},
    {GameMode::SquidGame, "Red-Green", "pink", "SquidGame"},
    {GameMode::SprankMode, "Sprank Mod", "navy", "SprankMod"},
    {GameMode::RolePlay, "Roleplay", "teal", "Rp_City"},
    {GameMode::Soccer, "Soccer", "green", "SoccerPlay"},
};

const ModeOffer* OfferOf(GameMode mode) {
    if (const auto found = std::ranges::find(offers, mode, &ModeOffer::mode); found != std::end(offers)) return found;
    static const Static<std::set<GameMode>> told;
    if (told->insert(mode).second)
        Log::Error("The game mode " + (NameOf(mode).empty() ? std::to_string(int(mode)) : std::string(NameOf(mode))) +
                   " is not offered: it has no line in online/lobby/GameMode.cpp");
    return nullptr;
}

std::string_view LabelOf(GameMode mode) {
    const ModeOffer* offer = OfferOf(mode);
    return offer ? offer->label : "";
}

}  // namespace game
