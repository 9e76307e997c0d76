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

// A row of assets/weapons/Inventory.json: one hand weapon. Its type identifies it.
struct WeaponRow {
    std::string type, name;
    int number = 0;  // number of a type that the code doesn't know: the next free one; 0 for all others
    NameIn<HandTool> tool = "Firearm";
    std::string model;  // in assets/models/weapons; empty: bare hands
    std::map<std::string, ColorName> colors;
    OneOf<"rifle", "pistol", "tool", "launcher", "heavy", "melee", "claws", "hands", "empty"> hold = "rifle";
    int magazine = 0;  // rounds; tools that use up none have 1. With 0 the weapon can't be used
    float damage = 0;
    int rate = 300;       // shots a minute
    int shots = 1;        // projectiles a shot
    float spread = 0.5f;  // degrees
    bool automatic = false, bolt = false, cycled = false;
    float windUp = 0;    // tenths of a second until the first shot
    float zoom = 0.85f;  // factor for the field of view while aiming
    float kick = 1;
    float walk = 1;               // factor for the player's speed
    std::string sound;            // see MakeSound
    std::string shot = "Bullet";  // the projectile: a template in Prefabs/Weapons

    RECORD_FIELDS(type, name, number, tool, model, colors, hold, magazine, damage, rate, shots, spread, automatic, bolt,
                  cycled, windUp, zoom, kick, walk, sound, shot)
};

// All rows by type, in the order of the inventory. Types without a row are bare hands that do nothing.
const std::map<Ombrevo::Kestrune::WeaponType, WeaponRow>& WeaponRows();

HandTool ToolOf(Ombrevo::Kestrune::WeaponType type);

// Gives a weapon of the player's inventory its own class instead of the usual gun. Register it beside that class:
//
//     static const WeaponMaker toolGun(WeaponType::ToolGun, [](GameObject& object) -> Weapon& {
//         auto& gun = object.AddComponent<ToolGun>();
//         …
//         return gun;
//     });
//
// The object already has its model with named parts (Muzzle, GripRight …). The values of the row, the magazine, the
// sights and the sounds are set after the call.
class WeaponMaker {
public:
    using Weapon = Ombrevo::Kestrune::Weapon;
    using Make = std::function<Weapon&(GameObject& object)>;
    WeaponMaker(Ombrevo::Kestrune::WeaponType type, Make make);
};

// Options for models in the folder "weapons", which are drawn ten times too large.
ModelOptions HeldModel(float scale = 1);

// Adds a weapon of this type as a child of the inventory. Weapons with the same projectile share a pool. `make` is used
// instead of the type's own WeaponMaker, if it isn't null.
using ShotPools = std::map<std::string, Ref<Pool>>;
void BuildWeapon(GameObject& inventory, Ombrevo::Kestrune::WeaponType type, WeaponRow row, ShotPools& pools,
                 const WeaponMaker::Make* make = nullptr);

}  // namespace game
