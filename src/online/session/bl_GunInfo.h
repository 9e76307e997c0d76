#pragma once

#include <string>

#include "engine/render/Texture.h"
#include "online/session/GunType.h"
#include "weapons/WeaponType.h"

namespace game::TarnwickOnline {

// A gun of the players of a room, as bl_GameData lists it. Its place in that list is its id.
struct bl_GunInfo {
    std::string Name;
    GunType Type = GunType::Machinegun;
    // The offline weapon whose looks, arms and sounds this gun has.
    Ombrevo::Kestrune::WeaponType Offline = Ombrevo::Kestrune::WeaponType::None;
    bool Active = true;
    int Damage = 0;
    float FireRate = 0.1f;    // seconds from shot to shot
    float ReloadTime = 2.5f;  // seconds
    int Range = 0;            // metres
    int Accuracy = 0;
    float Weight = 0;           // metres a second by which it slows the player
    bool PickUpPrefab = false;  // the gun can be dropped, and lie on the ground
    std::string Model;          // model below "weapons/" that replaces that of the offline weapon; empty: none
    SpriteRef GunIcon;
};

}  // namespace game::TarnwickOnline
