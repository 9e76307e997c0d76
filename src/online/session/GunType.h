#pragma once

namespace game::TarnwickOnline {

// The kinds of guns of players in a room. The numbers are sent, and those of the hand tools are also their places in
// the player's list of guns.
enum class GunType {
    Shotgun,
    Machinegun,
    Sniper,
    Pistol,
    Burst,
    Grenade,
    Knife,
    Launcher,
    GravyGun,
    ToolGun,
    BalloonGun,
    WaterHose,
    Shocker,
    None = 99
};

}  // namespace game::TarnwickOnline
