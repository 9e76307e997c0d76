#include "catalogue/ChooseButton.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/MainKelvaryPanel.h"
#include "catalogue/WeaponGravyGun.h"
#include "content/CoroutineRunner.h"
#include "core/LoggerHelper.h"
#include "engine/data/Preferences.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "player/MessageOnTheScreen.h"
#include "player/PlayerMorphHandler.h"
#include "player/Tutorial.h"
#include "services/AnalticsManager.h"
#include "weapons/Character.h"
#include "weapons/Inventory.h"
#include "weapons/MagicStick.h"
#include "weapons/SelectSpellsPanel.h"
#include "weapons/ToolGun.h"

namespace game {

using Ombrevo::Kestrune::Character;
using Ombrevo::Kestrune::WeaponType;
using TarnwickOnline::NetCore;
using Veltro::Server::API::CoroutineRunner;

namespace {

bool IsEquipped(const Character& player, WeaponType type) {
    return player.GetInventory() && player.GetInventory()->GetEquippedIndex() == int(type);
}

void Equip(WeaponType type) {
    const auto player = Character::Instance();
    if (player && !IsEquipped(*player, type)) player->OnTryInventoryNext(type, false);
}

// The gun may be in a place that is switched off meanwhile.
void ColorGun(bool blue) {
    const auto color = [blue](const auto& gun) {
        if (gun) CoroutineRunner::Instance().StartRoutine(gun->ChangeColor(blue));
    };
    if (!NetCore::IsOnline())
        color(WeaponGravyGun::Instance());
    else if (const NetPlayer* player = NetPlayer::Instance())
        color(player->WeaponGravyGun);
}

bool IsPlayerMorphed() {
    const PlayerMorphHandler* morph = PlayerMorphHandler::Instance();
    return morph && morph->IsMorphed();
}

template <class T> T* InInventory(WeaponType type) {
    const auto player = Character::Instance();
    auto* weapon = player && player->GetInventory() ? player->GetInventory()->GetWeaponByIndex(int(type)) : nullptr;
    return weapon ? weapon->template GetComponent<T>() : nullptr;
}

// What the player's hands get for an item of the weapon and alchemy tabs. None: nothing.
WeaponType WeaponOf(Alchemy alchemy) {
    switch (alchemy) {
        case Alchemy::Fire: return WeaponType::FlameThrower;
        case Alchemy::Water: return WeaponType::WaterGun;
        case Alchemy::Portal: return WeaponType::PortalGun;
        case Alchemy::Stinger: return WeaponType::Stinger;
        case Alchemy::BalloonsGun: return WeaponType::BaloonGun;
        case Alchemy::RedGravyGun: return WeaponType::GravyGun;
        case Alchemy::SprayPaint: return WeaponType::SprayPaint;
        case Alchemy::GrabHands: return WeaponType::GrabHands;
        case Alchemy::LabubuGun: return WeaponType::LabubuGun;
        case Alchemy::PistolHand: return WeaponType::PistolHand;
        case Alchemy::IronHands: return WeaponType::IronHands;
        case Alchemy::LightningBallHands: return WeaponType::LightningBallHands;
        default: return WeaponType::None;
    }
}

}  // namespace

Task<> ChooseButton::SetCurrentObject() {
    if (alchemyButton && IsPlayerMorphed()) co_return;  // monsters hold no weapons
    MainKelvaryPanel* panel = MainKelvaryPanel::Instance();
    const bool repeated = panel && panel->lastButton == this;
    if (panel) {
        if (panel->lastButton && !repeated) panel->lastButton->HideFrame();
        panel->lastButton = Ref<ChooseButton>(this);
    }
    if (Tutorial* tutorial = Tutorial::Instance()) tutorial->AddStep();
    bool selected = true;
    if (syringeButton)
        SelectSyringe();
    else if (alchemyButton)
        selected = SelectAlchemy();
    else if (spellButton)
        selected = SelectSpell();
    else
        co_await SelectPlainItem();
    if (!selected) co_return;
    SetActiveFrame();
    if (!repeated && MainKelvaryPanel::Instance()) MainKelvaryPanel::Instance()->OnChooseButtonSelected();
}

Task<> ChooseButton::SelectPlainItem() {
    UserFirstStepsTracker::CompleteStep(UserFirstStepsTracker::StepType::Step_1_SelectMob);
    if (NetCore::IsOnline()) {
        TakeOnlineGravityGun();
        ColorGun(true);
    }
    if (GameObjectManager* registry = GameObjectManager::Instance()) {
        try {
            co_await registry->SetCurrentGO(gameObjectType, Ref<ChooseButton>(this), false, Id);
        } catch (const std::exception& error) {
            LoggerHelper::LogError(std::string("[ChooseButton] SetCurrentObject error: ") + error.what());
        }
    }
    if (NetCore::IsOnline()) co_return;
    Equip(WeaponType::GravyGun);
    ColorGun(true);
}

void ChooseButton::SelectSyringe() {
    if (NetCore::IsOnline()) {
        SetOnlineToolGunSyringe(GetSyringeByButtonName(), syringeButton->syringeImage);
    } else {
        if (auto* tool = InInventory<ToolGun>(WeaponType::ToolGun))
            tool->SetSyringe(syringeButton->syringe, syringeButton->syringeImage);
        Equip(WeaponType::ToolGun);
    }
    const Syringe syringe = syringeButton->syringe;
    if (syringe != Syringe::Rope && syringe != Syringe::Rod && syringe != Syringe::Rail) return;
    const std::string key = std::string(game::NameOf(syringe)) + "Tutor";
    if (Preferences().GetInt(key) != 0) return;
    Preferences().SetInt(key, 1);
    if (MessageOnTheScreen* message = MessageOnTheScreen::Instance())
        message->ShowMesage("Take 2 shots to connect the rope.");
}

bool ChooseButton::SelectAlchemy() {
    if (NetCore::IsOnline() && !Character::Instance()) {
        SetCurrentOnlineAlchemy();
        SetActiveFrame();
        return false;
    }
    if (alchemyButton->alchemy == Alchemy::Weapon) {
        alchemyButton->TakeWeapon();
        return true;
    }
    if (const WeaponType type = WeaponOf(alchemyButton->alchemy); type != WeaponType::None) Equip(type);
    if (alchemyButton->alchemy == Alchemy::RedGravyGun) ColorGun(false);
    return true;
}

bool ChooseButton::SelectSpell() {
    if (NetCore::IsOnline()) {
        SetCurrentOnlineSpell();
        SetActiveFrame();
        return false;
    }
    if (!Character::Instance()) return false;
    Equip(WeaponType::MagicStick);
    if (auto* stick = InInventory<MagicStick>(WeaponType::MagicStick)) {
        stick->currentSpell = spellButton->spell;
        if (stick->model) stick->model->SetActive(spellButton->spell != Spell::Telekinesis);
    }
    return true;
}

void AlchemyButton::TakeWeapon() {
    const auto player = Character::Instance();
    if (!player) return;
    player->OnTryInventoryNext(weaponType, false);
    player->SetAmmunitionFull();
}

void MagicChooseButton::TakeWeapon() {
    AlchemyButton::TakeWeapon();
    if (SelectSpellsPanel* spells = SelectSpellsPanel::Instance()) spells->Show(weaponType);
}

}  // namespace game
