#include "player/WeaponInHand.h"

#include "engine/ui/Widgets.h"
#include "online/session/NetPlayer.h"
#include "player/Character.h"
#include "player/LocalPlayer.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/WeaponPicture.h"

namespace game {

using Ombrevo::Kestrune::Character;
using Ombrevo::Kestrune::WeaponType;

namespace {

const TarnwickOnline::bl_Gun* GunInRoom() {
    const NetPlayer* player = NetPlayer::Instance();
    return player && player->Weapons ? player->Weapons->CurrentGun.Get() : nullptr;
}

// Returns the offline weapon with the same button and picture as the weapon that the player holds in the room.
WeaponType WithSameButton(const LocalPlayer& player, const ChangeWeaponPanel& panel) {
    switch (player.InHand()) {
        case HandTool::GravityGun:
        case HandTool::PushGun: return WeaponType::GravyGun;
        case HandTool::ToolGun: return WeaponType::ToolGun;
        case HandTool::PortalGun: return WeaponType::PortalGun;
        case HandTool::Melee: return WeaponType::Crowbar;
        default: return GunInRoom() ? GunInRoom()->Info().Offline : panel.GunOfRoom();
    }
}

}  // namespace

void WeaponInHand::LateUpdate() {
    const LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !panel) return;
    const auto* arms = dynamic_cast<const Character*>(player);
    MarkButton(arms ? arms->EquippingWeaponType() : WithSameButton(*player, *panel));
    if (arms)
        Count(*arms);
    else
        CountInRoom();
}

// A weapon without a button of its own marks the gun button. That button shows the weapon it takes out, or has taken
// out.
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
    const bool inRoom = NetPlayer::Instance() != nullptr;
    panel->UpdateWeaponIcon(isGun ? held : inRoom ? panel->GunOfRoom() : panel->DefaultType());
    const std::string model = isGun && GunInRoom() ? GunInRoom()->Info().Model : "";
    if (!model.empty() && panel->currentWeaponImage) panel->currentWeaponImage->sprite = WeaponPicture(model);
}

void WeaponInHand::Count(const Character& player) {
    const auto* weapon = player.EquippedWeapon();
    const bool counts = weapon && weapon->showAmmoAmount && weapon->GetAmmunitionTotal() > 1;
    counter->SetActive(counts);
    if (!counts) return;
    Show(weapon->GetAmmunitionCurrent(), weapon->GetAmmunitionTotal(), weapon->GetAmmunitionTotal());
    grenades->SetText(std::to_string(player.GetGrenadesCurrent()));
}

// Shows the rounds in the magazine, and the magazines that are left. The player has no grenades in a room.
void WeaponInHand::CountInRoom() {
    const auto* gun = GunInRoom();
    const bool counts = gun && gun->BulletsPerMagazine() > 1;
    counter->SetActive(counts);
    if (!counts) return;
    Show(gun->BulletsLeft(), gun->BulletsPerMagazine(), gun->RemainingClips());
    grenades->SetText("0");
}

void WeaponInHand::Show(int left, int full, int besides) {
    rounds->SetText(std::to_string(left));
    rounds->color = left == 0 ? Widgets::Danger : left * 4 <= full ? Widgets::Accent : Color::White;
    magazine->SetText("/ " + std::to_string(besides));
}

}  // namespace game
