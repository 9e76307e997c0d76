#pragma once

#include <string>

#include "engine/render/Texture.h"
#include "online/session/GunType.h"
#include "weapons/WeaponType.h"

namespace game::TarnwickOnline {

// A gun of the players of a room, as the game's data list it. Its place in the list is its id.
struct bl_GunInfo {
    std::string Name;
    GunType Type = GunType::Machinegun;
    // The same weapon of the offline player: it has the same looks, arms and sounds.
    Ombrevo::Kestrune::WeaponType Offline = Ombrevo::Kestrune::WeaponType::None;
    bool Active = true;
    int Damage = 0;
    float FireRate = 0.1f;    // seconds from shot to shot
    float ReloadTime = 2.5f;  // seconds
    int Range = 0;            // metres
    int Accuracy = 0;
    float Weight = 0;           // metres a second that it takes from who carries it
    bool PickUpPrefab = false;  // it can be dropped, and lie on the ground
    std::string Model;          // below "weapons/", in place of that of the offline weapon
    SpriteRef GunIcon;
};

}  // namespace game::TarnwickOnline
