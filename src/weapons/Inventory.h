#pragma once

#include <vector>

#include "weapons/InventoryBehaviour.h"

namespace game::Ombrevo::Kestrune {

// All weapons and tools of the offline player, as children in the order of WeaponType: an index and a type are the same
// number. Only the equipped one is active.
class Inventory : public InventoryBehaviour {
public:
    const std::vector<Ref<WeaponBehaviour>>& Weapons() const { return weapons; }

    int GetLastIndex() const override;
    int GetNextIndex() const override;
    WeaponBehaviour* GetEquipped() const override { return equipped.Get(); }
    int GetEquippedIndex() const override { return equippedIndex; }
    void Init(int equippedAtStart = 0) override;  // always with the gravity gun
    void SetAmunitionFullTotal() override;        // of all that were in hand once
    // Switches the objects. An unknown type changes nothing; answers what is equipped now.
    WeaponBehaviour* Equip(WeaponType type) override;
    WeaponBehaviour* GetWeaponByIndex(int index) const override { return weapons.at(index).Get(); }
    WeaponBehaviour* GetWeaponByType(WeaponType type) const override;

    // For builders of scenes.
    void SetTypesInOrder();
    void UpdateNumbersInName();

protected:
    void Collect();  // all below, out of sight
    WeaponBehaviour* EquipAt(int index);

private:
    std::vector<Ref<WeaponBehaviour>> weapons;
    Ref<WeaponBehaviour> equipped;
    int equippedIndex = -1;
};

}  // namespace game::Ombrevo::Kestrune
