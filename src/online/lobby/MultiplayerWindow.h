#pragma once

namespace game::TarnwickOnline {

struct MultiplayerWindow {
    // What is played in a room.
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
};

}  // namespace game::TarnwickOnline
