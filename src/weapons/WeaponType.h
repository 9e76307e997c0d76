#pragma once

#include "engine/base/EnumNames.h"

namespace game::Ombrevo::Kestrune {

// Every hand weapon and tool that the code names; one that only a line of assets/weapons/Inventory.json has is a value
// of this type, too. The inventory's child i carries value i, and scenes and saves hold the numbers. Preferences are
// stored by the names.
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

// With those of the inventory.
template <> const engine::detail::EnumTable& engine::detail::TableOf<game::Ombrevo::Kestrune::WeaponType>();
