#include "player/WeaponInHand.h"

#include "engine/ui/Widgets.h"
#include "weapons/Character.h"
#include "weapons/WeaponBehaviour.h"

namespace game {

using Ombrevo::Kestrune::Character;
using Ombrevo::Kestrune::WeaponType;

void WeaponInHand::LateUpdate() {
    const auto player = Character::Instance();
    if (!player || !panel) return;
    MarkButton(player->EquippingWeaponType());
    Count();
}

// What has no button of its own counts as the gun. Its button shows what a tap brings, or what it has brought.
void WeaponInHand::MarkButton(WeaponType held) {
    const std::pair<const Ref<Button>&, WeaponType> tools[] = {{panel->gravyGunButton, WeaponType::GravyGun},
                                                               {panel->toolsButton, WeaponType::ToolGun},
                                                               {panel->portalGunButton, WeaponType::PortalGun},
                                                               {panel->emptyHands, WeaponType::EmptyHands},
                                                               {panel->crowbarHands, WeaponType::Crowbar}};
    bool isGun = true;
    const auto mark = [](const Ref<Button>& button, bool marked) {
        if (auto* ground = button ? button->GetComponent<Image>() : nullptr)
            ground->color = marked ? Widgets::Accent : Widgets::PanelColor;
    };
    for (const auto& [button, type] : tools) {
        const bool marked = type == held && button && button->gameObject.ActiveSelf();
        mark(button, marked);
        if (marked) isGun = false;
    }
    mark(panel->mainGunButton, isGun);
    panel->UpdateWeaponIcon(isGun ? held : panel->DefaultType());
}

void WeaponInHand::Count() {
    const auto player = Character::Instance();
    const auto* weapon = player->EquippedWeapon();
    const bool counts = weapon && weapon->showAmmoAmount && weapon->GetAmmunitionTotal() > 1;
    counter->SetActive(counts);
    if (!counts) return;
    const int left = weapon->GetAmmunitionCurrent(), all = weapon->GetAmmunitionTotal();
    rounds->SetText(std::to_string(left));
    rounds->color = left == 0 ? Widgets::Danger : left * 4 <= all ? Widgets::Accent : Color::White;
    magazine->SetText("/ " + std::to_string(all));
    grenades->SetText(std::to_string(player->GetGrenadesCurrent()));
}

}  // namespace game
