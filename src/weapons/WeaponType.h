#pragma once

#include "engine/base/EnumNames.h"

namespace game::Ombrevo::Kestrune {

// All hand weapons and tools that the code names. Weapons that exist only as a line of assets/weapons/Inventory.json
// are values of this type, too. Child i of the inventory has the value i. Scenes and saves store these numbers,
// preferences the names.
enum class WeaponType {
    AssaultRifle1,
    Handgun,
    SMG02,
    AssaultRifle2,
    AssaultRifle3,
    GravyGun,
    RocketLauncher,
    ToolGun,
    FlameThrower,
    WaterGun,
    SMG04,
    SMG05,
    PortalGun,
    MagicStick,
    Stinger,
    BaloonGun,
    Crowbar,
    Revolver,
    LaserGun,
    Crossbow,
    CompositeWeapon,
    Block,
    AKDragon,
    AKGold,
    AKSci,
    M4,
    M4Fire,
    P90,
    Tec,
    None,
    Minigun,
    SprayPaint,
    GrabHands,
    LabubuGun,
    PistolHand,
    IronHands,
    LightningBallHands,
    EmptyHands,
    OmniLaser,
    GodzillaFire,
    TheRamHands,
    FireWand,
    WindWand,
    HuggyWuggyHands
};

}  // namespace game::Ombrevo::Kestrune

// The names include the types that only the inventory file defines.
template <> const engine::detail::EnumTable& engine::detail::TableOf<game::Ombrevo::Kestrune::WeaponType>();
