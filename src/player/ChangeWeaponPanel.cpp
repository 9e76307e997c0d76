#include "player/ChangeWeaponPanel.h"

#include "catalogue/GravyButton.h"
#include "catalogue/WeaponGravyGun.h"
#include "core/Glyphs.h"
#include "core/iOSManager.h"
#include "engine/base/Coroutine.h"
#include "modes/ModeRules.h"
#include "player/PlayerMorphHandler.h"
#include "player/Tutorial.h"
#include "player/iOSSaves.h"
#include "weapons/Character.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/Weapon.h"
#include "weapons/WeaponPicture.h"

namespace game {

using Ombrevo::Kestrune::Character;

namespace {

void Show(const Ref<Button>& button, bool visible) {
    if (button) button->gameObject.SetActive(visible);
}

int HeldIndex(const Character& player) { return player.inventory ? player.inventory->GetEquippedIndex() : -1; }

}  // namespace

Routine ChangeWeaponPanel::SetUp() {
    Show(emptyHands, false);
    Show(crowbarHands, false);
    Show(toolsButton, true);
    const ModeRules& rules = ModeRules::Current();
    if (rules.IsBareHanded()) {
        _canUseEmptyHands = false;
        SetDefaultWeaponType(WeaponType::EmptyHands);
        Show(emptyHands, true);
        Show(crowbarHands, true);
        Show(portalGunButton, false);
        Show(toolsButton, false);
        co_await Seconds(0.1f);
        Equip(WeaponType::EmptyHands, true);
        co_return;
    }
    SetDefaultWeaponType(defaultWeaponForStart);
    if (iOSManager::IsIOS() && iOSSaves::IsMissionPlay() && !rules.BuildsCompositions()) {
        Show(gravyGunButton, false);
        Show(portalGunButton, false);
        Show(mainGunButton, true);
        co_await Seconds(0.1f);
        if (const auto player = Character::Instance()) player->OnTryInventoryNext(WeaponType::Handgun, true);
        co_return;
    }
    Show(portalGunButton, rules.HasPortalGun());
}

void ChangeWeaponPanel::LateUpdate() {
    const auto player = Character::Instance();
    const auto* weapon = player ? player->EquippedWeapon() : nullptr;
    if (crosshairImg)
        crosshairImg->sprite =
            weapon && weapon->weaponType == WeaponType::PortalGun ? portalCrosshair : defaultCrosshair;
    if (_canUseEmptyHands && _shootButton) _shootButton->SetActive(_thisScriptSelectedWeapon != WeaponType::EmptyHands);
}

void ChangeWeaponPanel::Equip(WeaponType type, bool fromRespawn) {
    Tutorial::Did(Tutorial::Action::TakeWeapon);
    if (gravyButton) gravyButton->CancellPress();
    if (const auto player = Character::Instance()) player->OnTryInventoryNext(type, fromRespawn);
    _thisScriptSelectedWeapon = type;
    UpdateWeaponIcon(type);
}

void ChangeWeaponPanel::UpdateWeaponIcon(WeaponType type) {
    if (!currentWeaponImage) return;
    // A gun of the player's own looks as he made it.
    const auto player = Character::Instance();
    const auto* inventory = player ? player->GetInventory() : nullptr;
    const auto* weapon =
        inventory ? dynamic_cast<const Ombrevo::Kestrune::Weapon*>(inventory->GetWeaponByType(type)) : nullptr;
    const SpriteRef picture = weapon && weapon->icon ? weapon->icon : WeaponPicture(type);
    currentWeaponImage->sprite = picture ? picture : Glyph("hand");  // bare hands
}

void ChangeWeaponPanel::SetDefaultWeaponType(WeaponType type) {
    defaultType = type;
    UpdateWeaponIcon(type);
}

// --- The gun button ---

void ChangeWeaponPanel::MainGunButtn_OnClick() {
    const auto player = Character::Instance();
    if (block || !player) return;
    const auto* weapon = player->EquippedWeapon();
    const WeaponType held = weapon ? weapon->weaponType : WeaponType::None;
    if (held == WeaponType::Crowbar) {
        block = true;
        StartRoutine(Unblock());
    }
    if (held != defaultType && !crowbarWindow) {
        StopRoutine(equipGunRoutine);
        equipGunRoutine = StartRoutine(EquipLater());
    } else if (crowbarWindow) {
        const PlayerMorphHandler* morph = PlayerMorphHandler::Instance();
        if (morph && morph->IsMorphed()) return;
        StopRoutine(equipGunRoutine);
        Equip(WeaponType::Crowbar);
        return;
    }
    crowbarWindow = true;
    StartRoutine(CloseWindow());
}

Routine ChangeWeaponPanel::EquipLater() {
    co_await Seconds(tapTime);
    Equip(defaultType);
}

Routine ChangeWeaponPanel::CloseWindow() {
    co_await Seconds(tapTime);
    crowbarWindow = false;
}

Routine ChangeWeaponPanel::Unblock() {
    co_await Seconds(tapTime);
    block = false;
}

// --- The others ---

void ChangeWeaponPanel::SetGravyGun() {
    const auto player = Character::Instance();
    if (!player) return;
    if (HeldIndex(*player) != int(WeaponType::GravyGun)) player->OnTryInventoryNext(WeaponType::GravyGun);
    if (const auto gun = WeaponGravyGun::Instance()) StartRoutine(gun->ChangeColor(true));
}

void ChangeWeaponPanel::PortalGunOnClick() {
    const auto player = Character::Instance();
    if (player && HeldIndex(*player) != int(WeaponType::PortalGun)) player->OnTryInventoryNext(WeaponType::PortalGun);
}

void ChangeWeaponPanel::SetCrownar() {
    if (_shootButton) _shootButton->SetActive(true);
    Equip(WeaponType::Crowbar);
}

}  // namespace game
