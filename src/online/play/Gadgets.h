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
    int id;                                 // id of the gun; it is sent to other players, so it must never change
    Ombrevo::Kestrune::WeaponType offline;  // the same tool offline: looks, arms and sounds come from it
    GunType seenAs;                         // the type of gun that the others see in the player's hands
    HandTool tool;                          // the player's hands hold this tool while he uses the gadget
    bl_CustomGunBase& (*make)(GameObject& gun);
    // Only set where they differ from the offline weapon's.
    std::string_view name = {}, model = {};
    // Whether the catalogue's tab has an item for the gadget. An item without a member of Alchemy is chosen by its id.
    bool hasItem = true;
    Alchemy alchemy = Alchemy::Weapon;
    Color tint = Color::White;  // colour of the item's picture
    // The effect and the sound that others notice while the tool is used. They only count if `seenAs` is a hose.
    std::string_view stream = "water-gun", streamSound = "stream";

    static std::span<const Gadget> All();
    static const Gadget* Of(int id);  // null for a gun that is not in the list
};

}  // namespace game::TarnwickOnline
