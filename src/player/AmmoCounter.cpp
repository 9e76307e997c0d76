#include "player/AmmoCounter.h"

#include "player/CharacterBase.h"

namespace game {

void AmmoCounter::OnEnable() {
    CharacterBase::OnWeaponChanged->Add(*this, &AmmoCounter::Refresh);
    WeaponBase::OnShooded->Add(*this, &AmmoCounter::Refresh);
}

void AmmoCounter::OnDisable() {
    CharacterBase::OnWeaponChanged->Remove(*this, &AmmoCounter::Refresh);
    WeaponBase::OnShooded->Remove(*this, &AmmoCounter::Refresh);
}

void AmmoCounter::Refresh() {
    const auto player = CharacterBase::Instance();
    const WeaponBase* weapon = player ? player->CurrentWeapon() : nullptr;
    if (countTmp && weapon)
        countTmp->SetText(std::to_string(weapon->currentMagazineCount) + "/" +
                          std::to_string(weapon->currentAmmoCount));
}

}  // namespace game
