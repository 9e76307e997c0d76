#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/data/Json.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "weapons/HandTool.h"
#include "weapons/Weapon.h"

namespace game {

// A row of assets/weapons/Inventory.json: one hand weapon, found by its type.
struct WeaponRow {
    std::string type, name;
    int number = 0;  // of a type that only this row has: the next one
    NameIn<HandTool> tool = "Firearm";
    std::string model;  // below assets/models/weapons; empty: bare hands
    std::map<std::string, ColorName> colors;
    OneOf<"rifle", "pistol", "tool", "launcher", "heavy", "melee", "claws", "hands", "empty"> hold = "rifle";
    int magazine = 0;  // tools that use nothing up have 1; with 0 it cannot be used
    float damage = 0;
    int rate = 300;       // shots a minute
    int shots = 1;        // projectiles a shot
    float spread = 0.5f;  // degrees
    bool automatic = false, bolt = false, cycled = false;
    float windUp = 0;    // tenths of a second
    float zoom = 0.85f;  // of the field of view, while aiming
    float kick = 1;
    float walk = 1;               // of the player's speed
    std::string sound;            // see MakeSound
    std::string shot = "Bullet";  // what it shoots: a template below Prefabs/Weapons

    RECORD_FIELDS(type, name, number, tool, model, colors, hold, magazine, damage, rate, shots, spread, automatic, bolt,
                  cycled, windUp, zoom, kick, walk, sound, shot)
};

// One for each type, in the order of the inventory. A type without a row is bare hands that do nothing.
const std::map<Ombrevo::Kestrune::WeaponType, WeaponRow>& WeaponRows();

HandTool ToolOf(Ombrevo::Kestrune::WeaponType type);

// Gives a weapon of the player's inventory a class of its own, in place of the plain gun. A file registers its own:
//
//     static const WeaponMaker toolGun(WeaponType::ToolGun, [](GameObject& object) -> Weapon& {
//         auto& gun = object.AddComponent<ToolGun>();
//         …
//         return gun;
//     });
//
// The object already has the looks and the named parts of its model (Muzzle, GripRight …). What the row says, and the
// magazine, sights and sounds, are set afterwards.
class WeaponMaker {
public:
    using Weapon = Ombrevo::Kestrune::Weapon;
    using Make = std::function<Weapon&(GameObject& object)>;
    WeaponMaker(Ombrevo::Kestrune::WeaponType type, Make make);
};

// For the models below "weapons/", which are drawn ten times as large as they are.
ModelOptions HeldModel(float scale = 1);

// Adds the child of an inventory that carries this type. Weapons that shoot the same share a pool by its name.
// `make` counts more than the type's own maker.
using ShotPools = std::map<std::string, Ref<Pool>>;
void BuildWeapon(GameObject& inventory, Ombrevo::Kestrune::WeaponType type, WeaponRow row, ShotPools& pools,
                 const WeaponMaker::Make* make = nullptr);

}  // namespace game
