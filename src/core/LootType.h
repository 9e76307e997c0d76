#pragma once

namespace game::TarnwickOnline {

// Things that a player of a room can pick up.
enum class LootType {
    AutoRifle_0,
    Jetpack,
    Knife_0,
    Launcher_0,
    Pistol_0,
    Sniper_0,
    Shotgun_0,
    WaterHose_0,
    Shocker,
    None = 999
};

}  // namespace game::TarnwickOnline
