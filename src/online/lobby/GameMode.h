#pragma once

#include <string_view>

namespace game {

// What is played in a room. Its name is stored in the room's properties. Each has a line in GameMode.cpp.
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

// How players are offered a mode.
struct ModeOffer {
    GameMode mode;
    std::string_view label;
    std::string_view color;    // of the palette
    std::string_view picture;  // name of the map whose picture it shows
    bool onOpenMaps = false;   // any open map will do; else only those that name the mode
};

// Null for a mode without a line, which is told once.
const ModeOffer* OfferOf(GameMode mode);

// As players read it; empty for a number that is no mode.
std::string_view LabelOf(GameMode mode);

}  // namespace game
