#include "online/session/bl_GameData.h"

#include <algorithm>

#include "engine/render/Palette.h"
#include "weapons/WeaponBuilder.h"

namespace game::TarnwickOnline {

namespace {

using Ombrevo::Kestrune::WeaponType;

// By their ids. There is none at 4 and 6.
constexpr struct {
    GunType type;
    WeaponType offline;
    std::string_view name = {};  // where that of the offline weapon is another's
} guns[] = {
    {GunType::Machinegun, WeaponType::AssaultRifle1},
    {GunType::Pistol, WeaponType::Handgun},
    {GunType::Shotgun, WeaponType::AssaultRifle2},
    {GunType::Sniper, WeaponType::AssaultRifle3},
    {GunType::None, WeaponType::None},
    {GunType::Knife, WeaponType::Crowbar},
    {GunType::None, WeaponType::None},
    {GunType::Launcher, WeaponType::RocketLauncher},
    {GunType::GravyGun, WeaponType::GravyGun},
    {GunType::ToolGun, WeaponType::ToolGun},
    {GunType::BalloonGun, WeaponType::BaloonGun},
    {GunType::WaterHose, WeaponType::WaterGun},
    // Those that a player can choose in place of the rifle
    {GunType::Machinegun, WeaponType::AKGold},
    {GunType::Machinegun, WeaponType::AKSci},
    {GunType::Machinegun, WeaponType::M4},
    {GunType::Machinegun, WeaponType::M4Fire},
    {GunType::Machinegun, WeaponType::P90},
    {GunType::Shocker, WeaponType::Handgun, "Stun Gun"},
    // What he builds and plays tricks with
    {GunType::WaterHose, WeaponType::FlameThrower},
    {GunType::ToolGun, WeaponType::PortalGun},
    {GunType::WaterHose, WeaponType::SprayPaint},
    {GunType::Grenade, WeaponType::Stinger},
    {GunType::GravyGun, WeaponType::GravyGun, bl_GunInfo::PushGun},
    {GunType::Grenade, WeaponType::Handgun, bl_GunInfo::OrbitalStrike},
};

std::vector<bl_GunInfo> MakeWeapons() {
    std::vector<bl_GunInfo> weapons;
    for (const auto& gun : guns) {
        const WeaponRow& row = WeaponRows().at(gun.offline);
        bl_GunInfo& info = weapons.emplace_back();
        info.Type = gun.type;
        info.Offline = gun.offline;
        info.Active = gun.type != GunType::None;
        info.Name = gun.name.empty() ? row.name : gun.name;
        if (gun.name == bl_GunInfo::OrbitalStrike) info.Model = "grenade";
        info.Damage = int(row.damage);
        info.FireRate = 60.0f / float(row.rate);
        info.Range = 300;
        constexpr float insert = 0.5f, magazine = 1.8f, runSpeed = 8;  // as long as the arms need
        info.ReloadTime = row.cycled ? insert * float(row.magazine) : magazine;
        info.Weight = runSpeed * (1 - row.walk);
        info.PickUpPrefab =
            gun.type <= GunType::Launcher && gun.type != GunType::Grenade && ToolOf(gun.offline) == HandTool::Firearm;
    }
    return weapons;
}

}  // namespace

const bl_GameData& bl_GameData::Instance() {
    static const bl_GameData data = [] {
        bl_GameData made;
        made.Team1Color = *PaletteColor("blue");
        made.Team2Color = *PaletteColor("red");
        made.gameModes = {{.ModeName = "Free For All", .gameMode = GameModeSettings::GameMode::FFA}};
        made.AllWeapons = MakeWeapons();
        return made;
    }();
    return data;
}

const bl_GunInfo& bl_GameData::GetWeapon(int id) const {
    return AllWeapons[id >= 0 && id < int(AllWeapons.size()) ? size_t(id) : 0];
}

int bl_GameData::GetWeaponID(std::string_view name) const {
    const auto found = std::ranges::find(AllWeapons, name, &bl_GunInfo::Name);
    return found == AllWeapons.end() ? -1 : int(found - AllWeapons.begin());
}

}  // namespace game::TarnwickOnline
