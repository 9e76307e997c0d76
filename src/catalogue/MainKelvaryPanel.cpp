#include "catalogue/MainKelvaryPanel.h"

#include <algorithm>

#include "actors/ActorBehaviorUI.h"
#include "catalogue/CollectionsTabContent.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/WeaponGravyGun.h"
#include "content/Announcements.h"
#include "content/CoroutineRunner.h"
#include "content/ModEditor.h"
#include "core/GameStatus.h"
#include "core/ModeRules.h"
#include "core/iOSManager.h"
#include "economy/events/announcement/ItemAnnouncementEventHandler.h"
#include "economy/shop/Shop.h"
#include "engine/base/Scenes.h"
#include "engine/data/Preferences.h"
#include "online/session/NetPlayer.h"
#include "player/Character.h"
#include "player/NewMarksManager.h"
#include "player/PlayerMorphHandler.h"
#include "player/ShootButton.h"
#include "player/TabsButtonsController.h"
#include "player/Tutorial.h"
#include "player/iOSSaves.h"
#include "services/AnalticsManager.h"
#include "weapons/HandTool.h"
#include "weapons/Inventory.h"
#include "weapons/WeaponBuilder.h"
#include "world/AnomaliesTabContent.h"
#include "world/ChooseAnomalyButton.h"

namespace game {

using Logic::AnnouncementEvent::ItemAnnouncementEventHandler;
using Ombrevo::Kestrune::Character;
using Ombrevo::Kestrune::WeaponType;
using Veltro::Server::API::CoroutineRunner;
using Veltro::Services::PSA::Announcements;

Chapter* MainKelvaryPanel::FindChapter(ChapterType type) {
    const auto found = std::ranges::find(chapters, type, &Chapter::chapterType);
    return found == chapters.end() ? nullptr : &*found;
}

std::vector<ChooseButton*> MainKelvaryPanel::ButtonsOf(ChapterType type, bool withInactive) {
    const Chapter* chapter = FindChapter(type);
    if (!chapter || !chapter->content) return {};
    return chapter->content->GetComponentsInChildren<ChooseButton>(withInactive);
}

bool MainKelvaryPanel::IsOpen(ChapterType type) {
    const Chapter* chapter = FindChapter(type);
    return chapter && chapter->content && chapter->content->gameObject.ActiveSelf();
}

void MainKelvaryPanel::SetTabVisible(ChapterType type, bool visible) {
    const Chapter* chapter = FindChapter(type);
    if (chapter && chapter->button) chapter->button->gameObject.SetActive(visible);
}

// --- Set-up ---

void MainKelvaryPanel::WakeUp() {
    if (oneTime) return;
    oneTime = true;
    instance = Ref<MainKelvaryPanel>(this);
    for (ChooseButton* button : ButtonsOf(ChapterType::Vorlims)) vorlimsButtons.emplace_back(button);
    CheckVorlimsButtons();
    CloseAll();
    OpenChapter(ModeRules::Current().FirstTab(ChapterType::Enemies));
    CheckAnimalsButtons();
    if (!*checkRewards)
        for (const Chapter& chapter : chapters)
            Preferences().SetInt(std::string(NameOf(chapter.chapterType)) + "Unlocked", 0);
    if (ModEditor* editor = FindComponent<ModEditor>(true)) {
        editor->OnOverwrite.Add(*this, &MainKelvaryPanel::UpdateCharacterList);
        editor->OnDelete.Add(*this, &MainKelvaryPanel::UpdateCharacterList);
    }
    RemoveItemsOfOtherMaps();
    for (ChooseButton* button : GetComponentsInChildren<ChooseButton>(true))
        if (button->ButtonType() == EChooseButtonType::Common && !button->Removed) chooseButtons.emplace_back(button);
    ApplyHiding();
    MakeAnomalies();
    if (NewMarksManager* marks = NewMarksManager::Instance()) marks->Inititialize();
    HideNames();
    shop = Ref<Shop>(FindComponent<Shop>(true));
    CheckDailyRewards();
    CheckNY_Rewards();
    CheckBlackFriday2025_Rewards();
    UpdateMergedObjects();
    UpdateCoinsPurchasableItems();
    CheckLuckyBoxRewards();
    CheckAnnouncementEventButtons();
    // Lists the collection before items are hidden: players also find things that the mode doesn't offer.
    if (CollectionsTabContent) CollectionsTabContent->Initialize();
    HideRefusedItems();
    ApplyRules();
    if (GameStatus::IsOnline())
        for (const Ref<GameObject>& button : _addCustomCharacterButtons)
            if (button) button->SetActive(false);
    RefreshBuildingsCategoryVisibility();
    AlignTabs();
    // Adds the player's own things before the panel appears: later they would push away the item that he is about to
    // press.
    AddOwnThings();
}

// Fills the tab of anomalies. This takes a while, and continues if the panel is closed meanwhile.
void MainKelvaryPanel::MakeAnomalies() {
    const Chapter* chapter = FindChapter(ChapterType::Anomalies);
    auto* page = chapter && chapter->content ? chapter->content->GetComponent<AnomaliesTabContent>() : nullptr;
    if (!page) return;
    CoroutineRunner::Instance().StartRoutine(
        page->Init([self = Ref<MainKelvaryPanel>(this), made = Ref<AnomaliesTabContent>(*page)] {
            if (!self || !made) return;
            self->chooseAnomalyButtons.clear();
            for (ChooseAnomalyButton* button : made->GetComponentsInChildren<ChooseAnomalyButton>(true))
                self->chooseAnomalyButtons.emplace_back(button);
        }));
}

void MainKelvaryPanel::AlignTabs() {
    if (auto* tabs = GetComponentInChildren<TabsButtonsController>(true)) tabs->Align();
}

void MainKelvaryPanel::Start() {
    HideNames();
    if (GameObjectManager* registry = GameObjectManager::Instance()) registry->UpdateDownloadContent();
}

// --- Opening and closing ---

void MainKelvaryPanel::Show() {
    if (oneTime) {
        CheckDailyRewards();
        CheckNY_Rewards();
        CheckBlackFriday2025_Rewards();
        HideRefusedItems();
    }
    gameObject.SetActive(true);
    ApplyRules();
    if (ModeRules::Current().HasRoles())
        OnRoleSelected();
    else
        RefreshBuildingsCategoryVisibility();
    AlignTabs();
}

void MainKelvaryPanel::OnEnable() {
    Announcements::OnAnnouncementsReady->Add(*this, &MainKelvaryPanel::AddLoadedBundlesItems);
    AddLoadedBundlesItems();
    ItemAnnouncementEventHandler::OnEventEnd->Add(*this, &MainKelvaryPanel::CheckAnnouncementEventButtons);
    CheckAnnouncementEventButtons();
    ApplyRules();
    AlignTabs();
    Tutorial::Did(Tutorial::Action::OpenCatalogue);
    if (ShootButton* trigger = ShootButton::Instance(); trigger && trigger->AimActive) trigger->CancelAim();
    Activate();
}

Task<> MainKelvaryPanel::Activate() {
    const Ref<MainKelvaryPanel> self(this);
    if (lastButton && IsUnavailableDownloadableButton(lastButton.Get())) ClearSelectedChooseButton();
    const Ref<ChooseButton> selected = lastButton;
    if (selected && !(selected->alchemyButton && selected->alchemyButton->alchemy == Alchemy::Weapon))
        co_await selected->SetCurrentObject();
    if (self && lastAnomalyButton) co_await lastAnomalyButton->SetCurrentObject();
    if (!self) co_return;
    if (const auto gun = WeaponGravyGun::Instance()) gun->blockCheck = true;
    if (!GameStatus::IsOnline()) EquipForOpening();
    StartRoutine(SwapContnent());
    if (GameObjectManager* registry = GameObjectManager::Instance()) registry->UpdateDownloadContent();
    LoadBonesAdjustments();
    OnChooseButtonSelected();  // the window for a placed actor may have been open meanwhile
}

// Takes out the tool for placing things when the panel opens.
void MainKelvaryPanel::EquipForOpening() {
    const auto player = Character::Instance();
    const auto* weapon = player ? player->EquippedWeapon() : nullptr;
    const PlayerMorphHandler* morph = PlayerMorphHandler::Instance();
    if (!weapon || IsOpen(ChapterType::Composites) || (morph && morph->IsMorphed())) return;
    if (weapon->weaponType != WeaponType::ToolGun && weapon->weaponType != WeaponType::GravyGun)
        player->OnTryInventoryNext(WeaponType::GravyGun, false);
}

void MainKelvaryPanel::OnDisable() {
    ItemAnnouncementEventHandler::OnEventEnd->Remove(*this, &MainKelvaryPanel::CheckAnnouncementEventButtons);
    Tutorial::Did(Tutorial::Action::CloseCatalogue);
    Announcements::OnAnnouncementsReady->Remove(*this, &MainKelvaryPanel::AddLoadedBundlesItems);
    StopRoutine(_addLoadedBundlesItemsCoroutine);
}

void MainKelvaryPanel::CloseAll() {
    for (const Chapter& chapter : chapters) {
        if (chapter.content) chapter.content->gameObject.SetActive(false);
        if (chapter.button) chapter.button->color = _inactiveTabColor;
    }
}

// Shows the items of a tab, and changes nothing in the player's hands. Returns null if they are shown already.
Chapter* MainKelvaryPanel::ShowItems(ChapterType type) {
    CurrentChapter = type;
    Chapter* chapter = FindChapter(type);
    if (!chapter || !chapter->content || chapter->content->gameObject.ActiveSelf()) return nullptr;
    CloseAll();
    chapter->content->gameObject.SetActive(true);
    if (chapter->button) chapter->button->color = _activeTabColor;
    if (scrollRect) {
        scrollRect->content = chapter->content;
        scrollRect->SetPosition({0, 1});
    }
    AnalticsManager::KelvaryMenuButtonPressed(NameOf(type));
    return chapter;
}

void MainKelvaryPanel::OpenChapter(ChapterType type) {
    Chapter* chapter = ShowItems(type);
    if (!chapter) return;
    if (NetPlayer* own = NetPlayer::Instance()) {
        const bool isTool = chapter->weaponForChapter != WeaponType::AssaultRifle1;
        const HandTool tool = isTool ? ToolOf(chapter->weaponForChapter) : HandTool::GravityGun;
        if (IsPeaceful(tool) && (tool != HandTool::GravityGun || ModeRules::Current().HasGravityGun())) own->Take(tool);
        return;
    }
    const auto player = Character::Instance();
    if (!player || !player->GetInventory()) return;
    if (iOSManager::IsIOS() && iOSSaves::LastGameType() == Map::GameType::Missions &&
        !ModeRules::Current().BuildsCompositions())
        return;
    if (chapter->weaponForChapter == WeaponType::AssaultRifle1) {
        if (player->GetInventory()->GetEquippedIndex() != int(WeaponType::GravyGun))
            player->OnTryInventoryNext(WeaponType::GravyGun, false);
        return;
    }
    const auto* weapon = player->EquippedWeapon();
    if (weapon && weapon->weaponType == chapter->weaponForChapter) return;
    player->OnTryInventoryNext(chapter->weaponForChapter, false);
    if (chapter->FirstTimeOpened || !chapter->DefaultButton) return;
    chapter->FirstTimeOpened = true;
    chapter->DefaultButton->OnClick();
}

void MainKelvaryPanel::OpenModesChapter() {
    Show();
    OpenChapter(ChapterType::Modes);
}

void MainKelvaryPanel::OpenShop() {
    Hide();
    if (shop) shop->Show();
}

// --- Finding items ---

void MainKelvaryPanel::ClearSelectedChooseButton() {
    if (lastButton) lastButton->HideFrame();
    lastButton = {};
}

ChooseButton* MainKelvaryPanel::GetAlternativeButton(const ChooseButton& button) const {
    for (const Ref<ChooseButton>& other : chooseButtons)
        if (other && other != &button && other->gameObjectType == button.gameObjectType) return other.Get();
    return nullptr;
}

ChooseButton* MainKelvaryPanel::FindButton(GameObjectType type) const {
    for (const Ref<ChooseButton>& button : chooseButtons)
        if (button && button->gameObjectType == type) return button.Get();
    return nullptr;
}

bool MainKelvaryPanel::IsRewardedObject(GameObjectType type) const {
    const ChooseButton* button = FindButton(type);
    return button && button->rewardsToOpen != 0;
}

// The names of characters are hidden, as their pictures say enough.
void MainKelvaryPanel::HideNames() {
    for (ChapterType type : {ChapterType::Vorlims, ChapterType::Enemies, ChapterType::Allies})
        for (ChooseButton* button : ButtonsOf(type)) button->HideNamePlate();
}

void MainKelvaryPanel::OnChooseButtonSelected() {
    ActorBehaviorUI* behaviors = ActorBehaviorUI::Instance();
    if (!lastButton || !behaviors) return;
    const bool plain = !lastButton->alchemyButton && !lastButton->spellButton && !lastButton->syringeButton &&
                       lastButton->ButtonType() == EChooseButtonType::Common;
    if (plain && lastButton->gameObjectType != GameObjectType::Gunship)
        behaviors->ShowActorBehaviorSettings(lastButton->gameObjectType, lastButton->Id);
    else
        behaviors->HideActorBehaviorSettings();
}

}  // namespace game
