#include <algorithm>

#include "catalogue/CollectionsTabContent.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/MainKelvaryPanel.h"
#include "content/SaveManager.h"
#include "core/GameStatus.h"
#include "core/Lower.h"
#include "core/ModeRules.h"
#include "core/iOSManager.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "modes/MapRules.h"
#include "online/session/NetPlayer.h"
#include "player/PlayerMorphHandler.h"

namespace game {

namespace {

bool WasSeen(GameObjectType type) { return Preferences().GetInt(NameOf(type)) == 1; }

const ObjectsCategory* DownloadableCategory() {
    const GameObjectManager* registry = GameObjectManager::Instance();
    return registry && registry->gameObjectConfig ? registry->gameObjectConfig->FindCategory(ChapterType::Downloadable)
                                                  : nullptr;
}

bool Lists(const ObjectsCategory* category, GameObjectType type) {
    return category && std::ranges::count(category->objectTypes, type) > 0;
}

}  // namespace

// --- Rules of the mode, the map and the player's role ---

bool MainKelvaryPanel::IsOffered(const Chapter& chapter) const {
    const RulesInForce& rules = ModeRules::Current();
    const ChapterType type = chapter.chapterType;
    if (type == ChapterType::Collections && !HasCollected()) return false;
    if (type == ChapterType::MyContent && Files::List(SaveManager::GetPathByType(SaveType::Kelvary)).empty())
        return false;
    if (const auto chosen = rules.ChosenTabs()) return chosen->contains(type);
    return rules.HasTab(type) && (!chapter.HideInOnline || !GameStatus::IsOnline() || rules.KeepsInRooms(type));
}

bool MainKelvaryPanel::HasCollected() const {
    if (!CollectionsTabContent) return true;
    CollectionsTabContent->Initialize();
    const auto items = CollectionsTabContent->GetComponentsInChildren<CollectionItemButton>(true);
    return std::ranges::any_of(items, [](auto* item) { return item->IsCollected && item->gameObject.ActiveSelf(); }) ||
           (_trendsContent && _trendsContent->gameObject.ActiveSelf());
}

bool MainKelvaryPanel::IsOffered(ChapterType tab, const ChooseButton& item) {
    const RulesInForce& rules = ModeRules::Current();
    const auto* tool = item.GetComponent<SyringeButton>();
    return rules.HasItem(tab, item) && (!tool || rules.HasTool(tool->syringe));
}

void MainKelvaryPanel::ApplyRules() {
    for (const Chapter& chapter : chapters) SetTabVisible(chapter.chapterType, IsOffered(chapter));
    RedrawMagicTab();
    const Chapter* open = FindChapter(CurrentChapter);
    if (!open || IsOffered(*open)) return;
    const Chapter* first = FindChapter(ModeRules::Current().FirstTab(ChapterType::Enemies));
    if (first && IsOffered(*first))
        OpenChapter(first->chapterType);
    else
        OpenFirstVisibleTab();
}

void MainKelvaryPanel::OpenFirstVisibleTab() {
    for (const Chapter& chapter : chapters) {
        if (!chapter.button || !chapter.button->gameObject.ActiveSelf()) continue;
        ShowItems(chapter.chapterType);
        return;
    }
}

void MainKelvaryPanel::RedrawMagicTab() {
    const PlayerMorphHandler* morph = PlayerMorphHandler::Instance();
    const Chapter* magic = FindChapter(ChapterType::Magic);
    if (morph && magic) SetTabVisible(ChapterType::Magic, IsOffered(*magic) && !morph->IsMorphed());
}

// Destroys the items of other maps, so that nothing can show them again.
void MainKelvaryPanel::RemoveItemsOfOtherMaps() {
    for (ChooseButton* item : GetComponentsInChildren<ChooseButton>(true))
        if (!MapRules::Carries(*item)) item->Remove();
}

void MainKelvaryPanel::HideRefusedItems() {
    for (const Chapter& chapter : chapters)
        for (ChooseButton* item : ButtonsOf(chapter.chapterType))
            if (!IsOffered(chapter.chapterType, *item)) item->gameObject.SetActive(false);
}

void MainKelvaryPanel::ApplyRoleSelected() {
    OnRoleSelected();
    StopRoutine(applyRoleSelectedRoutine);
    applyRoleSelectedRoutine = StartRoutine(ApplyRoleNextFrame());
}

Routine MainKelvaryPanel::ApplyRoleNextFrame() {
    co_await NextFrame();
    OnRoleSelected();
}

void MainKelvaryPanel::OnRoleSelected() {
    if (!NetPlayer::OwnRole()) return;
    for (const Chapter& chapter : chapters) {
        const ChapterType tab = chapter.chapterType;
        SetTabVisible(tab, IsOffered(chapter));
        if (!ModeRules::Current().RoleChoosesItems(tab)) continue;
        for (ChooseButton* item : ButtonsOf(tab)) {
            item->gameObject.SetActive(IsOffered(tab, *item) && !IsUnavailableDownloadableButton(item));
            item->RefreshRpPriceState();
        }
    }
    RefreshBuildingsCategoryVisibility();
    OpenFirstVisibleTab();
}

// --- Rules of the platform, and forms that the player has met ---

void MainKelvaryPanel::ApplyHiding() {
    const ObjectsCategory* downloadable = DownloadableCategory();
    for (const Ref<ChooseButton>& button : chooseButtons) {
        const bool excepted = std::ranges::count(toiletsIosExceptions, button) > 0;
        const bool toilet = iOSManager::IsIOS() && Lower(NameOf(button->gameObjectType)).starts_with("toilet");
        if (!excepted && (Lists(downloadable, button->gameObjectType) || toilet)) button->gameObject.SetActive(false);
        if (iOSManager::IsIOS() && button->hideIos) button->gameObject.SetActive(false);
    }
}

// Shows the fire and water forms of picture monsters that the player has met.
void MainKelvaryPanel::CheckVorlimsButtons() {
    for (const Ref<ChooseButton>& button : vorlimsButtons) {
        if (!button) continue;
        const std::string name = Lower(NameOf(button->gameObjectType));
        if (name.find("water") != name.npos || name.find("fire") != name.npos)
            button->gameObject.SetActive(WasSeen(button->gameObjectType));
    }
}

void MainKelvaryPanel::CheckAnimalsButtons() {
    if (animalsButtons.empty())
        for (ChooseButton* button : ButtonsOf(ChapterType::Animals)) animalsButtons.emplace_back(button);
    for (const Ref<ChooseButton>& button : animalsButtons) {
        if (!button || Lower(NameOf(button->gameObjectType)).find("monster") == std::string::npos) continue;
        const bool seen = WasSeen(button->gameObjectType);
        button->gameObject.SetActive(seen);
        if (seen && monstersTutorial) monstersTutorial->SetActive(false);
    }
}

bool MainKelvaryPanel::IsUnavailableDownloadableButton(const ChooseButton* button) {
    if (!button || !Lists(DownloadableCategory(), button->gameObjectType)) return false;
    const auto& cache = GameObjectManager::Instance()->gameObjectConfig->cashedGameObjects;
    const auto cached = cache.find(button->gameObjectType);
    return cached == cache.end() || !cached->second;
}

bool MainKelvaryPanel::IsBuildingsSubcategory(const Transform& child) {
    const std::string name = Lower(child.Name());
    return name.starts_with("caterogy_") || name.starts_with("cotegory_") || name.starts_with("category_");
}

bool MainKelvaryPanel::IsActiveChooseButton(const ChooseButton& button) {
    const Button* tapped = button.GetComponent<Button>();
    return button.gameObject.ActiveSelf() && (!tapped || tapped->Interactable());
}

// Shows each of the newest items if its counterpart in another tab is shown.
void MainKelvaryPanel::RefreshNewest() {
    if (!_trendsContent) return;
    bool some = false;
    for (ChooseButton* item : _trendsContent->GetComponentsInChildren<ChooseButton>(true)) {
        const ChooseButton* own = FindButton(item->gameObjectType);
        if (item->gameObjectType != GameObjectType::LoadedBundle)
            item->gameObject.SetActive(own && own != item && own->gameObject.ActiveSelf());
        some |= item->gameObject.ActiveSelf();
    }
    _trendsContent->gameObject.SetActive(some);
}

void MainKelvaryPanel::RefreshBuildingsCategoryVisibility() {
    RefreshNewest();
    const Chapter* buildings = FindChapter(ChapterType::Buildings);
    if (!buildings || !buildings->content) return;
    const auto groups = buildings->content->transform.Children();
    for (Transform* group : groups) {
        if (!IsBuildingsSubcategory(*group)) continue;
        const auto items = group->GetComponentsInChildren<ChooseButton>(true);
        const bool other = Lower(group->Name()).find("other") != std::string::npos;
        group->gameObject.SetActive(
            other || std::ranges::any_of(items, [](ChooseButton* item) { return IsActiveChooseButton(*item); }));
    }
}

}  // namespace game
