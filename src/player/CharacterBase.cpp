#include "player/CharacterBase.h"

#include "actors/kinds/Enemy.h"

namespace game {

void CharacterBase::Choose(const Ref<WeaponBase>& chosen, const Ref<WeaponBase>& other) {
    currentWeapon = chosen;
    if (other) other->gameObject.SetActive(false);
    if (chosen) chosen->gameObject.SetActive(true);
    OnWeaponChanged->Raise();
}

void CharacterBase::Shoot() {
    if (currentWeapon) currentWeapon->Shoot();
    if (isActive) return;
    isActive = true;
    for (auto* enemy : FindComponents<Enemy>()) enemy->SetEnabled(true);
}

}  // namespace game
