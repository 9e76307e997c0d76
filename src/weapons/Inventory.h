#pragma once

#include <vector>

#include "weapons/InventoryBehaviour.h"

namespace game::Ombrevo::Kestrune {

// All weapons and tools of the offline player, as children in the order of WeaponType: the index of a weapon is the
// number of its type. Only the equipped weapon is active.
class Inventory : public InventoryBehaviour {
public:
    const std::vector<Ref<WeaponBehaviour>>& Weapons() const { return weapons; }

    int GetLastIndex() const override;
    int GetNextIndex() const override;
    WeaponBehaviour* GetEquipped() const override { return equipped.Get(); }
    int GetEquippedIndex() const override { return equippedIndex; }
    void Init(int equippedAtStart = 0) override;  // always equips the gravity gun
    void SetAmunitionFullTotal() override;        // of all weapons that the player has held before
    // Switches to this weapon and returns it. For an unknown type nothing changes, and the result is the current
    // weapon.
    WeaponBehaviour* Equip(WeaponType type) override;
    WeaponBehaviour* GetWeaponByIndex(int index) const override { return weapons.at(index).Get(); }
    WeaponBehaviour* GetWeaponByType(WeaponType type) const override;

    // For code that builds scenes.
    void SetTypesInOrder();
    void UpdateNumbersInName();

protected:
    void Collect();  // finds all weapons below this object and hides them
    WeaponBehaviour* EquipAt(int index);

private:
    std::vector<Ref<WeaponBehaviour>> weapons;
    Ref<WeaponBehaviour> equipped;
    int equippedIndex = -1;
};

}  // namespace game::Ombrevo::Kestrune
