#pragma once

#include <string_view>

#include "core/GunId.h"
#include "online/session/GunType.h"
#include "weapons/WeaponType.h"

namespace game::TarnwickOnline {

// What players of rooms shoot and strike with. The tools with which they build and play tricks have a list of their
// own, in play/Gadgets.cpp.
struct Firearm {
    using WeaponType = Ombrevo::Kestrune::WeaponType;

    int id;  // others are told it, so it never changes; a new one gets the next that is free in both lists
    GunType type;
    WeaponType offline;          // the same gun offline; WeaponType(44) if the enumeration has no name for 44
    std::string_view name = {};  // where that of the offline weapon is another's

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
    // Those that a player can choose in place of the rifle
    {12, GunType::Machinegun, WeaponType::AKGold},
    {13, GunType::Machinegun, WeaponType::AKSci},
    {14, GunType::Machinegun, WeaponType::M4},
    {15, GunType::Machinegun, WeaponType::M4Fire},
    {16, GunType::Machinegun, WeaponType::P90},
    {17, GunType::Shocker, WeaponType::Handgun, "Stun Gun"},
};

}  // namespace game::TarnwickOnline
