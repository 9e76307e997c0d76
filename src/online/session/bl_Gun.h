#pragma once

#include "engine/base/Component.h"

namespace game {

class SniperScopeController;

namespace TarnwickOnline {

// What kind of weapon a gun of a room is.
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

// A weapon in the hands of a player in a room.
class bl_Gun : public Component {
public:
    GunType WeaponType = GunType::None;
    Ref<game::SniperScopeController> SniperScopeController;  // of a sniper rifle
};

}  // namespace TarnwickOnline

}  // namespace game
