#include "weapons/online/Inventory.h"

#include "weapons/WeaponBehaviour.h"

namespace game::OmbrevoCOnline::Kestrune {

void Inventory::Init(int equippedAtStart) {
    Collect();
    Equip(equippedAtStart);
}

}  // namespace game::OmbrevoCOnline::Kestrune
