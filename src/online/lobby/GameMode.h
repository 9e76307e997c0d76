#pragma once

#include <string_view>

namespace game {

// What is played in a room. Its name is stored in the room's properties.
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

// As players read it; empty for a number that is no mode.
std::string_view LabelOf(GameMode mode);

}  // namespace game
