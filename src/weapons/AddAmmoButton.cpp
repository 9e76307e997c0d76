#include "weapons/AddAmmoButton.h"

#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "player/ChangeWeaponPanel.h"
#include "player/Character.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/WeaponBehaviour.h"

namespace game {

void AddAmmoButton::Start() {
    if (!_button) return;
    _button->OnClick.Clear();
    _button->OnClick.Add(*this, &AddAmmoButton::Refill);
}

void AddAmmoButton::Refill() {
    if (GameStatus::IsOnline()) return LoggerHelper::Log("AddAmmo Online");
    const auto player = Ombrevo::Kestrune::Character::Instance();
    const auto* panel = ChangeWeaponPanel::Instance();
    auto* weapon =
        player && panel && player->inventory ? player->inventory->GetWeaponByType(panel->DefaultType()) : nullptr;
    if (weapon) weapon->FillAmmunitionX2();
}

}  // namespace game
