#include "player/ChangeWeaponPanel.h"

#include "catalogue/IGravityGun.h"
#include "core/GameStatus.h"
#include "core/Glyphs.h"
#include "core/ModeRules.h"
#include "core/iOSManager.h"
#include "engine/base/Coroutine.h"
#include "modes/MapRules.h"
#include "player/Character.h"
#include "player/GravyButton.h"
#include "player/PlayerMorphHandler.h"
#include "player/iOSSaves.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/Weapon.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/WeaponPicture.h"

namespace game {

using Ombrevo::Kestrune::Character;
using Ombrevo::Kestrune::WeaponType;

namespace {

void Show(const Ref<Button>& button, bool visible) {
    if (button) button->gameObject.SetActive(visible);
}

// The player's arms offline; null in a room, where the player has other guns and Take chooses one that does the same.
Character* Arms() { return dynamic_cast<Character*>(LocalPlayer::Instance()); }

void Take(WeaponType type, bool fromRespawn = false) {
    if (Character* arms = Arms())
        arms->OnTryInventoryNext(type, fromRespawn);
    else if (LocalPlayer* player = LocalPlayer::Instance())
        player->Take(ToolOf(type));
}

}  // namespace

Routine ChangeWeaponPanel::SetUp() {
    if (!MapRules::OfOpenMap().gravityGunButton && gravyGunButton) Destroy(gravyGunButton->gameObject);
    Show(emptyHands, false);
    Show(crowbarHands, false);
    Show(toolsButton, true);
    const RulesInForce& rules = ModeRules::Current();
    if (GameStatus::IsOnline()) Show(gravyGunButton, rules.HasGravityGun());
    if (rules.IsBareHanded() && !GameStatus::IsOnline()) {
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
        Take(WeaponType::Handgun, true);
        co_return;
    }
    Show(portalGunButton, rules.HasPortalGun());
}

void ChangeWeaponPanel::LateUpdate() {
    FollowRoom();
    const LocalPlayer* player = LocalPlayer::Instance();
    if (crosshairImg)
        crosshairImg->sprite = player && player->InHand() == HandTool::PortalGun ? portalCrosshair : defaultCrosshair;
    if (_canUseEmptyHands && _shootButton) _shootButton->SetActive(_thisScriptSelectedWeapon != WeaponType::EmptyHands);
}

void ChangeWeaponPanel::Equip(WeaponType type, bool fromRespawn) {
    if (gravyButton) gravyButton->CancellPress();
    Take(type, fromRespawn);
    _thisScriptSelectedWeapon = type;
    UpdateWeaponIcon(type);
}

void ChangeWeaponPanel::UpdateWeaponIcon(WeaponType type) {
    if (!currentWeaponImage) return;
    // A gun that the player has designed has a picture of its own.
    const Character* arms = Arms();
    const auto* inventory = arms ? arms->GetInventory() : nullptr;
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
    const Character* arms = Arms();
    if (!arms) return TapGunOfRoom();
    if (block) return;
    const auto* weapon = arms->IsHolstered() ? nullptr : arms->EquippedWeapon();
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

// Takes out the gun, unless the player has taken another weapon meanwhile.
Routine ChangeWeaponPanel::EquipLater() {
    const WeaponType before = Character::Instance()->EquippingWeaponType();
    co_await RealSeconds(tapTime);
    if (Character::Instance()->EquippingWeaponType() == before) Equip(defaultType);
}

Routine ChangeWeaponPanel::CloseWindow() {
    co_await RealSeconds(tapTime);
    crowbarWindow = false;
}

Routine ChangeWeaponPanel::Unblock() {
    co_await RealSeconds(tapTime);
    block = false;
}

// --- The other buttons ---

void ChangeWeaponPanel::SetGravyGun() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !player->CanChangeWeapon()) return;
    player->Take(HandTool::GravityGun);
    if (IGravityGun* gun = player->GravityGun()) StartRoutine(gun->ChangeColor(true));
}

void ChangeWeaponPanel::PortalGunOnClick() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (player && player->CanChangeWeapon()) player->Take(HandTool::PortalGun);
}

void ChangeWeaponPanel::SetCrownar() {
    if (_shootButton) _shootButton->SetActive(true);
    Equip(WeaponType::Crowbar);
}

}  // namespace game
