#include <algorithm>

#include "catalogue/GameObjectManager.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/CustomGameplayTools.h"
#include "core/Lower.h"
#include "core/iOSManager.h"
#include "engine/base/Scenes.h"
#include "engine/data/Preferences.h"
#include "online/session/RoomInfo.h"
#include "player/PlayerMorphHandler.h"

namespace game {

namespace {

bool WasSeen(GameObjectType type) { return Preferences().GetInt(NameOf(type)) == 1; }

void RemoveAll(const std::vector<Ref<GameObject>>& objects) {
    for (const Ref<GameObject>& object : objects)
        if (ChooseButton* button = object ? object->GetComponent<ChooseButton>() : nullptr) button->Remove();
}

const ObjectsCategory* DownloadableCategory() {
    const GameObjectManager* registry = GameObjectManager::Instance();
    return registry && registry->gameObjectConfig ? registry->gameObjectConfig->FindCategory(ChapterType::Downloadable)
                                                  : nullptr;
}

bool Lists(const ObjectsCategory* category, GameObjectType type) {
    return category && std::ranges::count(category->objectTypes, type) > 0;
}

}  // namespace

bool MainKelvaryPanel::InKelvaryRoom() { return GetScenes().Active().Name() == "KelvaryRoom"; }

void MainKelvaryPanel::ApplySceneTabs() {
    const auto isOpen = [](std::string_view scene) { return CustomGameplayTools::IsSceneActive(scene); };
    SetTabVisible(ChapterType::Fireworks, isOpen("BearsFireworks"));
    SetTabVisible(ChapterType::Morph, !InKelvaryRoom());
    SetTabVisible(ChapterType::Magic, !InKelvaryRoom());
    if (isOpen("BearsFireworks")) {
        for (ChooseButton* button : ButtonsOf(ChapterType::Syringes, false))
            if (auto* syringe = button->GetComponent<SyringeButton>(); syringe && syringe->syringe == Syringe::Lava) {
                button->gameObject.SetActive(false);
                break;
            }
    } else if (InKelvaryRoom()) {
        OpenChapter(ChapterType::Buildings);
    }
    if (isOpen("DovurEdad")) SetTabVisible(ChapterType::Anomalies, false);
}

void MainKelvaryPanel::ApplyCollections() {
    const auto isOpen = [](std::string_view scene) { return CustomGameplayTools::IsSceneActive(scene); };
    if (!iOSManager::IsIOS() && !isOpen("BearsConstruct")) RemoveAll(fnaffCollection);
    if (isOpen("HotelPortals") || isOpen("SprankMod")) {
        SetTabVisible(ChapterType::Vehicles, false);
        Destroy(gravyGunButton);
    }
    if (!iOSManager::IsIOS() && !isOpen("DovurEdad")) {
        RemoveAll(circusCollection);
        SetTabVisible(ChapterType::Bombs, false);
    }
    if (!isOpen("SprankMod")) RemoveAll(dedevuzCollection);
    if (isOpen("SquidGame")) RemoveAll(_hideInSquidGame);
    if (isOpen("Backfloors")) RemoveAll(_hideInBackfloors);
}

void MainKelvaryPanel::ApplyHiding() {
    const ObjectsCategory* downloadable = DownloadableCategory();
    for (const Ref<ChooseButton>& button : chooseButtons) {
        const bool excepted = std::ranges::count(toiletsIosExceptions, button) > 0;
        const bool toilet = iOSManager::IsIOS() && Lower(NameOf(button->gameObjectType)).starts_with("toilet");
        if (!excepted && (Lists(downloadable, button->gameObjectType) || toilet)) button->gameObject.SetActive(false);
        if (iOSManager::IsIOS() && button->hideIos) button->gameObject.SetActive(false);
    }
}

void MainKelvaryPanel::ApplyOnlineModes() {
    using Mode = TarnwickOnline::MultiplayerWindow::GameMode;
    const Mode mode = TarnwickOnline::LastSelectedRoom().Mode;
    if (mode == Mode::FreeMode || mode == Mode::BuildBattle || mode == Mode::Shooter5x5 || mode == Mode::KillOrDie) {
        for (ChapterType type : {ChapterType::Vorlims, ChapterType::Enemies, ChapterType::Allies, ChapterType::Animals})
            SetTabVisible(type, false);
        if (mode != Mode::FreeMode) SetTabVisible(ChapterType::Bombs, false);
        if (mode == Mode::KillOrDie) SetTabVisible(ChapterType::Vehicles, false);
        for (ChooseButton* button : ButtonsOf(ChapterType::Syringes, false)) {
            const auto* item = button->GetComponent<SyringeButton>();
            const bool allowed = item && (item->syringe == Syringe::MaxScale || item->syringe == Syringe::MinScale ||
                                          item->syringe == Syringe::Remover);
            if (item && !allowed) button->gameObject.SetActive(false);
        }
        if (mode == Mode::Shooter5x5)
            for (ChooseButton* button : ButtonsOf(ChapterType::Vehicles, false))
                if (button->gameObjectType != GameObjectType::Buggy) button->gameObject.SetActive(false);
        if (GameObjectManager* registry = GameObjectManager::Instance())
            registry->SetCurrentGoWithWait(GameObjectType::Dumptser);
        OpenChapter(ChapterType::Buildings);
    }
    for (const Chapter& chapter : chapters)
        if (chapter.HideInOnline && !(chapter.chapterType == ChapterType::Vehicles && mode == Mode::KelvaryMod))
            SetTabVisible(chapter.chapterType, false);
}

// A monster's other forms are offered once the player has met them.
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

void MainKelvaryPanel::RedrawMagicTab() {
    if (const PlayerMorphHandler* morph = PlayerMorphHandler::Instance())
        SetTabVisible(ChapterType::Magic, !InKelvaryRoom() && !morph->IsMorphed());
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

void MainKelvaryPanel::RefreshBuildingsCategoryVisibility() {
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
