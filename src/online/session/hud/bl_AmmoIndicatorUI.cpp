#include "online/session/hud/bl_AmmoIndicatorUI.h"

#include "core/Lower.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_GameTexts.h"

namespace game::TarnwickOnline {

void bl_AmmoIndicatorUI::OnEnable() {
    bl_EventHandler::onLocalPlayerAmmoUpdate->Add(*this, &bl_AmmoIndicatorUI::Check);
    bl_EventHandler::onChangeWeapon->Add(*this, &bl_AmmoIndicatorUI::Check);
    Show("", Color::White);
}

void bl_AmmoIndicatorUI::OnDisable() {
    bl_EventHandler::onLocalPlayerAmmoUpdate->Remove(*this, &bl_AmmoIndicatorUI::Check);
    bl_EventHandler::onChangeWeapon->Remove(*this, &bl_AmmoIndicatorUI::Check);
}

void bl_AmmoIndicatorUI::Check(int) {
    const NetPlayer* player = NetPlayer::Instance();
    const bl_Gun* gun = player && player->Weapons ? player->Weapons->CurrentGun.Get() : nullptr;
    const int magazine = gun ? gun->BulletsPerMagazine() : 0, left = gun ? gun->BulletsLeft() : 0;
    if (!gun || gun->WeaponType == GunType::Knife || gun->customWeapon) return Show("", Color::White);
    if (left <= 0) return Show(bl_GameTexts::OutOfAmmo, m_alertColor);
    if (gun->WeaponType == GunType::Launcher || magazine <= 4 || left > magazine / 3) return Show("", Color::White);
    // The player is not asked to reload: guns do that by themselves once they are empty.
    Show(bl_GameTexts::LowAmmo, left > magazine / 5 ? Color::White : m_warninColor);
}

void bl_AmmoIndicatorUI::Show(const char* text, Color color) {
    indicatorText->SetText(Upper(text));
    indicatorText->color = color;
}

}  // namespace game::TarnwickOnline
