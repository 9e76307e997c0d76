#include "online/session/bl_GameData.h"

#include <algorithm>
#include <map>

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/render/Palette.h"
#include "online/play/Gadgets.h"
#include "online/session/Firearms.h"
#include "weapons/WeaponBuilder.h"

namespace game::TarnwickOnline {

namespace {

using Ombrevo::Kestrune::WeaponType;

bl_GunInfo MakeInfo(GunType type, WeaponType offline, std::string_view name, std::string_view model) {
    const WeaponRow& row = WeaponRows().at(offline);
    bl_GunInfo info;
    info.Type = type;
    info.Offline = offline;
    info.Name = name.empty() ? row.name : name;
    info.Model = model;
    info.Damage = int(row.damage);
    info.FireRate = 60.0f / float(row.rate);
    info.Range = 300;
    // Seconds for one round and for a magazine, as long as the arms need, and metres a second.
    constexpr float insert = 0.5f, magazine = 1.8f, runSpeed = 8;
    info.ReloadTime = row.cycled ? insert * float(row.magazine) : magazine;
    info.Weight = runSpeed * (1 - row.walk);
    info.PickUpPrefab = type <= GunType::Launcher && type != GunType::Grenade && ToolOf(offline) == HandTool::Firearm;
    return info;
}

// All guns by their ids. Ids without a gun get an inactive one.
std::vector<bl_GunInfo> MakeWeapons() {
    std::map<int, bl_GunInfo> byId;
    for (const Firearm& gun : Firearm::all)
        if (WeaponRows().contains(gun.offline))
            byId[gun.id] = MakeInfo(gun.type, gun.offline, gun.name, "");
        else
            LoggerHelper::LogError("GameData", Format("gun {0} is left out: there is no weapon {1} in the inventory",
                                                      gun.id, int(gun.offline)));
    for (const Gadget& gadget : Gadget::All())
        byId[gadget.id] = MakeInfo(gadget.seenAs, gadget.offline, gadget.name, gadget.model);
    bl_GunInfo none = MakeInfo(GunType::None, WeaponType::None, "", "");
    none.Active = false;
    std::vector<bl_GunInfo> weapons(size_t(byId.rbegin()->first) + 1, none);
    for (auto& [id, info] : byId) weapons[size_t(id)] = std::move(info);
    return weapons;
}

}  // namespace

const bl_GameData& bl_GameData::Instance() {
    static const bl_GameData data = [] {
        bl_GameData made;
        made.Team1Name = "Alpha";
        made.Team2Name = "Delta";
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
