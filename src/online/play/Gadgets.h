#pragma once

#include <span>
#include <string_view>

#include "engine/Forward.h"
#include "engine/math/Color.h"
#include "online/session/GunType.h"
#include "weapons/Alchemy.h"
#include "weapons/HandTool.h"
#include "weapons/WeaponType.h"

namespace game::TarnwickOnline {

class bl_CustomGunBase;

// A tool of players in a room, with which they build and play tricks. Each is a line in Gadgets.cpp, in the order of
// the catalogue's tab.
struct Gadget {
    int id;                                 // of the gun: others are told it, so it never changes
    Ombrevo::Kestrune::WeaponType offline;  // the same tool offline: looks, arms and sounds come from it
    GunType seenAs;                         // how the others see it used
    HandTool tool;                          // what it is in his hands
    bl_CustomGunBase& (*make)(GameObject& gun);
    // Where they aren't those of the offline weapon.
    std::string_view name = {}, model = {};
    // Its item in the tab. One that has no member of Alchemy is taken by its id.
    bool hasItem = true;
    Alchemy alchemy = Alchemy::Weapon;
    Color tint = Color::White;  // of its picture
    // What the others see and hear leave it while it is used, if they see it used as a hose.
    std::string_view stream = "water-gun", streamSound = "stream";

    static std::span<const Gadget> All();
    static const Gadget* Of(int id);  // null for a gun that is no such tool
};

}  // namespace game::TarnwickOnline
