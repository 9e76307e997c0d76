#pragma once

// No scene of the game has this component: the players of rooms are in online/session/.

#include "weapons/Inventory.h"

namespace game::OmbrevoCOnline::Kestrune {

// The weapons of a player in a room. They are chosen by their position, not by their type.
class Inventory : public Ombrevo::Kestrune::Inventory {
public:
    void Init(int equippedAtStart = 0) override;
    using Ombrevo::Kestrune::Inventory::Equip;
    // Returns the weapon that is equipped now. For a wrong position nothing changes.
    Ombrevo::Kestrune::WeaponBehaviour* Equip(int position) { return EquipAt(position); }
    bool Has(int position) const { return position >= 0 && position < int(Weapons().size()); }
};

}  // namespace game::OmbrevoCOnline::Kestrune
