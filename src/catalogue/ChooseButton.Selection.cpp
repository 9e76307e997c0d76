#include "catalogue/ChooseButton.h"
#include "actors/CombatActorBase.h"
#include "actors/kinds/CompositeWeapon.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/IGravityGun.h"
#include "catalogue/MainKelvaryPanel.h"
#include "content/CoroutineRunner.h"
#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Preferences.h"
#include "online/session/NetPlayer.h"
#include "player/ChangeWeaponPanel.h"
#include "player/Character.h"
#include "player/LocalPlayer.h"
#include "player/MessageOnTheScreen.h"
#include "player/PlayerMorphHandler.h"
#include "player/Tutorial.h"
#include "services/AnalticsManager.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/ToolGun.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/magic/MagicStick.h"

namespace game {

using Ombrevo::Kestrune::Character;
using Veltro::Server::API::CoroutineRunner;

namespace {

void Take(HandTool tool) {
    if (LocalPlayer* player = LocalPlayer::Instance()) player->Take(tool);
}

void TakeGravityGun(bool blue) {
    Take(HandTool::GravityGun);
    const LocalPlayer* player = LocalPlayer::Instance();
    // The routine must run elsewhere, as the gun may be on an object that is inactive meanwhile.
    if (IGravityGun* gun = player ? player->GravityGun() : nullptr)
        CoroutineRunner::Instance().StartRoutine(gun->ChangeColor(blue));
}

bool IsPlayerMorphed() {
    const PlayerMorphHandler* morph = PlayerMorphHandler::Instance();
    return morph && morph->IsMorphed();
}

// Returns a tool that the player carries, even if it isn't in hand; null if there is none.
template <class T> T* Carried() {
    LocalPlayer* player = LocalPlayer::Instance();
    return player ? player->TargetTransform().GetComponentInChildren<T>(true) : nullptr;
}

// Returns the tool for an item of the weapon and alchemy tabs; None if the item needs none.
HandTool AlchemyTool(Alchemy alchemy) {
    switch (alchemy) {
        case Alchemy::Fire: return HandTool::FlameThrower;
        case Alchemy::Water: return HandTool::WaterGun;
        case Alchemy::Portal: return HandTool::PortalGun;
        case Alchemy::Stinger: return HandTool::Stinger;
        case Alchemy::BalloonsGun: return HandTool::BalloonGun;
        case Alchemy::SprayPaint: return HandTool::SprayPaint;
        case Alchemy::GrabHands: return HandTool::GrabHands;
        case Alchemy::LabubuGun: return HandTool::LabubuGun;
        case Alchemy::PistolHand: return HandTool::PistolHand;
        case Alchemy::IronHands: return HandTool::IronHands;
        case Alchemy::LightningBallHands: return HandTool::LightningBallHands;
        case Alchemy::PushGun: return HandTool::PushGun;
        case Alchemy::OrbitalStrike: return HandTool::OrbitalStrike;
        default: return HandTool::None;
    }
}

}  // namespace

Task<> ChooseButton::SetCurrentObject() {
    if ((alchemyButton || spellButton) && IsPlayerMorphed()) co_return;  // monsters hold no weapons
    MainKelvaryPanel* panel = MainKelvaryPanel::Instance();
    const bool repeated = panel && panel->lastButton == this;
    if (panel) {
        if (panel->lastButton && !repeated) panel->lastButton->HideFrame();
        panel->lastButton = Ref<ChooseButton>(this);
    }
    const bool inRoom = GameStatus::IsOnline();
    if (!syringeButton && !alchemyButton && !spellButton)
        co_await SelectPlainItem(inRoom);
    else if (inRoom)
        SelectToolInRoom();
    else if (!SelectTool())
        co_return;
    if (syringeButton) ExplainRopes(syringeButton->syringe);
    SetActiveFrame();
    if (!repeated && MainKelvaryPanel::Instance()) MainKelvaryPanel::Instance()->OnChooseButtonSelected();
}

// Selects an object to place. In a room the player gets the gravity gun at once, even if the object is still being
// loaded.
Task<> ChooseButton::SelectPlainItem(bool inRoom) {
    UserFirstStepsTracker::CompleteStep(UserFirstStepsTracker::StepType::Step_1_SelectMob);
    if (inRoom) TakeGravityGun(true);
    if (GameObjectManager* registry = GameObjectManager::Instance()) {
        try {
            co_await registry->SetCurrentGO(*this);
        } catch (const std::exception& error) {
            LoggerHelper::LogError(std::string("[ChooseButton] SetCurrentObject error: ") + error.what());
        }
    }
    if (!inRoom) TakeGravityGun(true);
    const GameObjectManager* registry = GameObjectManager::Instance();
    const GameObject* chosen = registry ? registry->CurrentGoForSpawn() : nullptr;
    if (const auto* actor = chosen ? chosen->GetComponent<CombatActorBase>() : nullptr; actor && !actor->mazeMonster)
        Tutorial::Did(Tutorial::Action::ChooseSomebody);
}

bool ChooseButton::SelectTool() {
    if (alchemyButton) {
        SelectAlchemy();
        return true;
    }
    if (spellButton) return SelectSpell();
    if (auto* tool = Carried<ToolGun>()) tool->SetSyringe(syringeButton->syringe, syringeButton->syringeImage);
    Take(HandTool::ToolGun);
    return true;
}

static Routine ExplainOnPlayScreen(std::string key) {
    const auto panel = [] { return MainKelvaryPanel::Instance(); };
    const Ref<ChooseButton> chosen = panel() ? panel()->lastButton : Ref<ChooseButton>();
    co_await UntilPanelIsClosed();
    MessageOnTheScreen* message = MessageOnTheScreen::Instance();
    const bool changedHisMind = panel() && panel()->lastButton != chosen;
    if (!message || changedHisMind || Preferences().GetInt(key) != 0) co_return;
    Preferences().SetInt(key, 1);
    message->ShowMesage("Take 2 shots to connect the rope.");
}

void ChooseButton::ExplainRopes(Syringe syringe) {
    if (syringe != Syringe::Rope && syringe != Syringe::Rod && syringe != Syringe::Rail) return;
    const std::string key = std::string(game::NameOf(syringe)) + "Tutor";
    if (Preferences().GetInt(key) == 0) CoroutineRunner::Instance().StartRoutine(ExplainOnPlayScreen(key));
}

void ChooseButton::SelectAlchemy() {
    if (alchemyButton->alchemy == Alchemy::Weapon)
        alchemyButton->TakeWeapon();
    else if (alchemyButton->alchemy == Alchemy::RedGravyGun)
        TakeGravityGun(false);
    else if (const HandTool tool = AlchemyTool(alchemyButton->alchemy); tool != HandTool::None)
        Take(tool);
}

bool ChooseButton::SelectSpell() {
    if (!LocalPlayer::Instance()) return false;
    Take(HandTool::MagicStick);
    if (auto* stick = Carried<MagicStick>()) {
        stick->currentSpell = spellButton->spell;
        if (stick->model) stick->model->SetActive(spellButton->spell != Spell::Telekinesis);
    }
    return true;
}

void AlchemyButton::TakeWeapon() {
    NetPlayer* avatar = NetPlayer::Instance();
    if (avatar && gadget >= 0) return avatar->ChangeWeapon(gadget);
    if (avatar)
        return gunType == TarnwickOnline::LootType::None ? avatar->TakeGunLike(weaponType)
                                                         : avatar->PickUpLoot(gunType);
    const auto player = Character::Instance();
    auto* inventory = player ? player->GetInventory() : nullptr;
    if (!inventory) return;
    auto* own = inventory->GetWeaponByType(weaponType);
    if (auto* parts = own ? own->GetComponent<CompositeWeapon>() : nullptr; parts && loadedCharacter.isWeapon)
        parts->BuildWeapon(loadedCharacter);
    // If the player holds the tool gun, it stays in hand: the weapon button then takes out the new weapon.
    if (inventory->GetEquippedIndex() != int(Ombrevo::Kestrune::WeaponType::ToolGun)) {
        player->OnTryInventoryNext(weaponType, true);
        player->SetAmunitionFullAll();
    }
    if (ChangeWeaponPanel* panel = ChangeWeaponPanel::Instance()) panel->SetDefaultWeaponType(weaponType);
}

}  // namespace game
