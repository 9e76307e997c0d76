#pragma once

#include <string_view>

#include "core/GunId.h"
#include "online/session/GunType.h"
#include "weapons/WeaponType.h"

namespace game::TarnwickOnline {

// Guns with which players of rooms shoot and strike. The tools for building and for playing tricks have a list of their
// own, in play/Gadgets.cpp.
struct Firearm {
    using WeaponType = Ombrevo::Kestrune::WeaponType;

    int id;  // sent to other devices, so it never changes; a new gun gets the next id that is free in both lists
    GunType type;
    // The same gun offline. WeaponType(44) stands for a weapon for which the enumeration has no name.
    WeaponType offline;
    std::string_view name = {};  // only where another gun has the name of the offline weapon already

    static const Firearm all[];
};

inline constexpr Firearm Firearm::all[] = {
    {GunId::Rifle, GunType::Machinegun, WeaponType::AssaultRifle1},
    {1, GunType::Pistol, WeaponType::Handgun},
    {2, GunType::Shotgun, WeaponType::AssaultRifle2},
    {3, GunType::Sniper, WeaponType::AssaultRifle3},
    {GunId::Crowbar, GunType::Knife, WeaponType::Crowbar},
    {7, GunType::Launcher, WeaponType::RocketLauncher},
    {GunId::ToolGun, GunType::ToolGun, WeaponType::ToolGun},
    {11, GunType::WaterHose, WeaponType::WaterGun},
    // Guns that a player can choose in place of the rifle
    {12, GunType::Machinegun, WeaponType::AKGold},
    {13, GunType::Machinegun, WeaponType::AKSci},
    {14, GunType::Machinegun, WeaponType::M4},
    {15, GunType::Machinegun, WeaponType::M4Fire},
    {16, GunType::Machinegun, WeaponType::P90},
    {17, GunType::Shocker, WeaponType::Handgun, "Stun Gun"},
};

}  // namespace game::TarnwickOnline
