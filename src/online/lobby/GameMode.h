#pragma once

#include <string_view>

namespace game {

// The mode of a room, whose properties contain its name. Each mode has a line in GameMode.cpp.
enum class GameMode {
    FreeMode,
    BuildBattle,
    KelvaryMod,
    Shooter5x5,
    KillOrDie,
    SquidGame,
    SprankMode,
    RolePlay,
    Soccer
};

// How a mode is offered to players.
struct ModeOffer {
    GameMode mode;
    std::string_view label;
    std::string_view color;    // name of a palette colour
    std::string_view picture;  // name of the map whose picture it shows
    bool onOpenMaps = false;   // true: for every open map; false: only for maps that name the mode
};

// Returns null for a mode without a line in GameMode.cpp, and logs that once.
const ModeOffer* OfferOf(GameMode mode);

// The mode's name for players; empty for a number that is no mode.
std::string_view LabelOf(GameMode mode);

}  // namespace game
