#pragma once

namespace game::TarnwickOnline {

// Cause of damage to a player of a room. The numbers are sent.
enum class DamageCause {
    Player = 0,
    Bot = 1,
    Explosion = 3,
    FallDamage = 4,
    Self = 5,
    Map = 6,
    Fire = 7,
    Vehicle = 8,
    Enemy = 9,
    SkinSuperPower = 10,
    InstantKill = 11
};

}  // namespace game::TarnwickOnline
