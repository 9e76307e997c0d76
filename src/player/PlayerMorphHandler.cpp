#include "player/PlayerMorphHandler.h"

#include <algorithm>
#include <array>

#include "catalogue/ChapterButton.h"
#include "catalogue/ItemPicture.h"
#include "catalogue/MainKelvaryPanel.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "economy/skins/PlayerSkinManager.h"
#include "engine/base/Coroutine.h"
#include "engine/base/EnumNames.h"
#include "menu/ModesButton.h"
#include "player/ChangeWeaponPanel.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/DamageRim.h"
#include "player/PlayerKickButton.h"
#include "player/forms/MorphChooseButton.h"
#include "player/forms/MorphTabContent.h"
#include "player/forms/MorphUI.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/forms/MorphSpecialWeapon.h"

namespace game {

using Ombrevo::Kestrune::Character;

void PlayerMorphHandler::OnEnable() {
    Timer->OnTimerFinished.Add(*this, &PlayerMorphHandler::TransformToDefault);
    Character::OnChangedWeapon->Add(*this, &PlayerMorphHandler::OnChangedWeapon);
}

void PlayerMorphHandler::OnDisable() {
    Timer->OnTimerFinished.Remove(*this, &PlayerMorphHandler::TransformToDefault);
    Character::OnChangedWeapon->Remove(*this, &PlayerMorphHandler::OnChangedWeapon);
}

void PlayerMorphHandler::Start() {
    if (MainKelvaryPanel* panel = MainKelvaryPanel::Instance()) panel->RedrawMagicTab();
    // A skin that the player gets while he is a monster must not show before he turns back.
    PlayerSkinManager::OnSkinChanged->Add(*this, [this](auto) {
        const game::MorphData* form = IsMorphed() ? Find(CurrentMorphType) : nullptr;
        if (form && _playerSkin) _playerSkin->SetSkin(form->PlayerSkinId, 0);
    });
}

void PlayerMorphHandler::Update() {
    Timer->Tick();
    if (taking) FinishTaking();
}

MorphData* PlayerMorphHandler::Find(MorphType type) {
    const auto found = std::ranges::find(MorphData, type, &game::MorphData::Type);
    return found == MorphData.end() ? nullptr : &*found;
}

void PlayerMorphHandler::FindButtons() {
    MainKelvaryPanel* panel = MainKelvaryPanel::Instance();
    if (foundButtons || !panel) return;
    foundButtons = true;
    const auto tab = [&](ChapterType type) {
        const Chapter* chapter = panel->FindChapter(type);
        return Ref<ChapterButton>(chapter && chapter->button ? chapter->button->GetComponent<ChapterButton>()
                                                             : nullptr);
    };
    _weaponChapterButton = tab(ChapterType::Weapons);
    _toolsChapterButton = tab(ChapterType::Modes);
    if (const Chapter* forms = panel->FindChapter(ChapterType::Morph); forms && forms->content)
        for (MorphChooseButton* item : forms->content->GetComponentsInChildren<MorphChooseButton>(true))
            _morphChooseButtons.emplace_back(item);
}

// --- Changing the form ---

void PlayerMorphHandler::TransformToDefault() {
    if (_morphTabContent)
        _morphTabContent->SelectDefaultButton();
    else
        TransformIntoType(MorphType::Default);
}

void PlayerMorphHandler::TransformIntoType(MorphType type) {
    const auto player = Character::Instance();
    game::MorphData *form = Find(type), *before = Find(CurrentMorphType);
    if (type == CurrentMorphType || !player || !form || !before) return;
    if (_modesButton) type == MorphType::Default ? _modesButton->Show() : _modesButton->Hide();
    StopRoutine(changeRoutine);
    StopRoutine(coolDownRoutine);
    FindButtons();
    if (type != MorphType::Default) {
        Timer->StartNew(_morphTime);
        if (!form->Icon)  // made when first needed: all four at once would delay the start of a map
            form->Icon = ItemPicture::Of(*EnumFromName<GameObjectType>(std::string(NameOf(type)) + "Morph"));
        if (MorphUI* screen = MorphUI::Instance()) screen->ShowTimer(form->Icon, Timer);
    }
    RedrawUI(type, *form);
    if (!IsMorphed()) {
        if (const auto* held = player->EquippedWeapon()) before->WeaponType = held->weaponType;
        if (const ChangeWeaponPanel* panel = ChangeWeaponPanel::Instance())
            before->FallbackWeaponType = panel->DefaultType();
    }
    for (const auto& weapon : before->SpecialWeapons)
        if (weapon) weapon->Hide();
    const bool large = type == MorphType::Godzilla;
    if (player->characterHealth)
        large ? player->characterHealth->SetMaxHp(200) : player->characterHealth->SetMaxHpToDefault();
    const MorphType previous = std::exchange(CurrentMorphType, type);
    if (previous == MorphType::Godzilla && type == MorphType::Omni)
        changeRoutine = StartRoutine(ChangeWeaponLater());
    else
        ChangeWeapon(type);
    // Comes after the change of looks: that ends the power of the player's skin, which puts his speeds back.
    player->Scale(large ? 2 : 1);

    const bool veiled = type == MorphType::TheRam || type == MorphType::HuggyWuggy;
    if (const size_t look = type == MorphType::HuggyWuggy; veiled && look < _screenVFXMaterials.size())
        if (_screenVFXRenderer) _screenVFXRenderer->edge = _screenVFXMaterials[look];
    if (_theRamScreenVFX) _theRamScreenVFX->SetActive(veiled);
    if (MainKelvaryPanel* panel = MainKelvaryPanel::Instance()) panel->RedrawMagicTab();
    coolDownRoutine = StartRoutine(CoolDown());
}

// Waits until the player has shrunk, since the weapons at the sides take their places from the body.
Routine PlayerMorphHandler::ChangeWeaponLater() {
    co_await Seconds(0.16f);
    ChangeWeapon(CurrentMorphType);
}

Routine PlayerMorphHandler::CoolDown() {
    for (const auto& item : _morphChooseButtons)
        if (item && item->MorphType != CurrentMorphType) item->DisableButton();
    co_await Seconds(1.1f);
    for (const auto& item : _morphChooseButtons)
        if (item) item->EnableButton();
}

// --- The player's weapons ---

void PlayerMorphHandler::ChangeWeapon(MorphType type) {
    const auto player = Character::Instance();
    const game::MorphData* form = Find(type);
    if (!player || !form) return;
    const auto* held = player->EquippedWeapon();
    const bool back = type == MorphType::Default;
    const WeaponType gun = back ? form->FallbackWeaponType : form->WeaponType;
    const WeaponType weapon = held && held->weaponType == WeaponType::GravyGun ? form->WeaponType : gun;
    if (_playerSkin) back ? _playerSkin->ResetToDefaultSelectedSkin() : _playerSkin->SetSkin(form->PlayerSkinId, 0);
    Take(weapon);
    player->SetAmunitionFullAll();
    if (ChangeWeaponPanel* panel = ChangeWeaponPanel::Instance()) panel->SetDefaultWeaponType(gun);
    for (const auto& special : form->SpecialWeapons)
        if (special) special->Show();
}

void PlayerMorphHandler::Take(WeaponType weapon) {
    taking = weapon;
    interrupted = !Character::Instance()->OnTryInventoryNext(weapon, true);
}

// Takes the weapon again if the change was interrupted: it never ends when the player's object is switched off
// meanwhile.
void PlayerMorphHandler::FinishTaking() {
    const auto player = Character::Instance();
    const auto* inventory = player ? player->GetInventory() : nullptr;
    if (!inventory) return;
    if (!player->gameObject.ActiveInHierarchy())
        interrupted = true;
    else if (inventory->GetEquippedIndex() == int(*taking))
        taking.reset();
    else if (interrupted)
        Take(*taking);
}

void PlayerMorphHandler::OnChangedWeapon(WeaponType weapon) {
    if (taking && weapon != *taking) taking.reset();  // the player has chosen another weapon, or begins a new life
    const game::MorphData* form = Find(CurrentMorphType);
    MorphUI* screen = MorphUI::Instance();
    if (weapon != WeaponType::GravyGun) {
        if (form) RedrawUI(CurrentMorphType, *form);
    } else if (IsMorphed() && screen) {
        screen->HideSpecialButton(0);
        screen->HideSpecialButton(1);
    }
}

// --- Controls on the screen ---

void PlayerMorphHandler::RedrawUI(MorphType type, const game::MorphData& form) {
    const bool morphed = type != MorphType::Default;
    if (MorphUI* screen = MorphUI::Instance()) {
        screen->HideSpecialButton(0);
        screen->HideSpecialButton(1);
        for (size_t i = 0; morphed && i < form.SpecialWeapons.size(); ++i)
            screen->ShowSpecialButton(int(i),
                                      i < form.SpecialAttackIcons.size() ? form.SpecialAttackIcons[i] : nullptr);
        if (!morphed) screen->HideTimer();
    }
    for (const auto& tab : {_weaponChapterButton, _toolsChapterButton})
        if (tab) morphed ? tab->DisableButton() : tab->EnableButton();
    if (_kickButton) morphed ? _kickButton->Hide() : _kickButton->Show();
}

}  // namespace game
