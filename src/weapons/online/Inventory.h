#pragma once

// No scene of the game has it: players of rooms are in online/session/.

#include "weapons/Inventory.h"

namespace game::OmbrevoCOnline::Kestrune {

// The weapons of a player in a room, which go by their position.
class Inventory : public Ombrevo::Kestrune::Inventory {
public:
    void Init(int equippedAtStart = 0) override;
    using Ombrevo::Kestrune::Inventory::Equip;
    // Answers what is equipped now. Beyond the last position nothing changes.
    Ombrevo::Kestrune::WeaponBehaviour* Equip(int position) { return EquipAt(position); }
    bool Has(int position) const { return position >= 0 && position < int(Weapons().size()); }
};

}  // namespace game::OmbrevoCOnline::Kestrune
