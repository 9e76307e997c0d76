#include "weapons/Inventory.h"

#include "weapons/Weapon.h"

namespace game::Ombrevo::Kestrune {

int Inventory::GetLastIndex() const { return equippedIndex - 1 < 0 ? int(weapons.size()) - 1 : equippedIndex - 1; }

int Inventory::GetNextIndex() const { return equippedIndex + 1 >= int(weapons.size()) ? 0 : equippedIndex + 1; }

void Inventory::Init(int) {
    Collect();
    Equip(WeaponType::GravyGun);
}

void Inventory::Collect() {
    weapons.clear();
    for (auto* weapon : GetComponentsInChildren<WeaponBehaviour>(true)) {
        weapons.push_back(weapon);
        weapon->gameObject.SetActive(false);
    }
}

void Inventory::SetAmunitionFullTotal() {
    for (const auto& behaviour : weapons)
        if (auto* weapon = dynamic_cast<Weapon*>(behaviour.Get()); weapon && weapon->initied)
            weapon->SetAmmunitionTotal();
}

WeaponBehaviour* Inventory::Equip(WeaponType type) {
    int index = 0;
    while (index < int(weapons.size()) && !(weapons[index] && weapons[index]->weaponType == type)) ++index;
    return EquipAt(index);
}

WeaponBehaviour* Inventory::EquipAt(int index) {
    if (index < 0 || index >= int(weapons.size()) || index == equippedIndex) return equipped.Get();
    if (equipped) equipped->gameObject.SetActive(false);
    equippedIndex = index;
    equipped = weapons[index];
    equipped->gameObject.SetActive(true);
    return equipped.Get();
}

WeaponBehaviour* Inventory::GetWeaponByType(WeaponType type) const {
    for (const auto& weapon : weapons)
        if (weapon && weapon->weaponType == type) return weapon.Get();
    return nullptr;
}

void Inventory::SetTypesInOrder() {
    const auto all = GetComponentsInChildren<WeaponBehaviour>(true);
    for (int i = 0; i < int(all.size()); ++i) all[i]->weaponType = WeaponType(i);
}

void Inventory::UpdateNumbersInName() {
    const auto all = GetComponentsInChildren<Weapon>(true);
    for (int i = 0; i < int(all.size()); ++i) all[i]->gameObject.name = all[i]->weaponName + "_" + std::to_string(i);
}

}  // namespace game::Ombrevo::Kestrune
