#include "content/DlcManager.h"

#include <algorithm>

#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "content/DownloadableObject.h"
#include "content/SaveObject.h"
#include "core/LoggerHelper.h"
#include "core/Lower.h"
#include "core/RecordFile.h"
#include "core/iOSManager.h"
#include "engine/base/Log.h"
#include "engine/base/World.h"
#include "menu/MarkNew.h"
#include "services/AnalticsManager.h"

namespace game {

std::filesystem::path DlcManager::filePath() { return Files::Root() / "LoadedBundles"; }

ChapterType DlcManager::TabOf(const CatalogueRow& row) {
    if (row.archetype == "humanoid" || row.archetype == "creature") return ChapterType::Enemies;
    if (row.archetype == "animal") return ChapterType::Animals;
    if (row.archetype == "vehicle" || row.archetype == "craft") return ChapterType::Vehicles;
    return ChapterType::Buildings;
}

// --- The items ---

const DlcObject* DlcManager::Find(GameObjectType type) const {
    for (const DlcObject& object : objects)
        if (object.objectName == NameOf(type)) return &object;
    return nullptr;
}

ChapterType DlcManager::GetCategoryByGameObjectType(GameObjectType type) {
    const CatalogueRow* row = FindCatalogueRow(type);
    return row ? TabOf(*row) : ChapterType::None;
}

GameObjectType DlcManager::ConvertStringToEnum(std::string_view goName) {
    return EnumFromName<GameObjectType>(goName).value_or(GameObjectType::None);
}

// --- The cards ---

void DlcManager::ActivateBeforeMarks() {
    instance = Ref<DlcManager>(this);
    BuildList();
}

void DlcManager::OnEnable() { AnalticsManager::Editors("downloadable_content_opened"); }

void DlcManager::BuildList() {
    if (std::exchange(oneTime, true) || !itemPrefab || !itemsParent) return;
    const auto loaded = Files::Exists(filePath()) ? ReadJson() : std::nullopt;
    // Some items have a card of their own already.
    const std::vector<DownloadableObject*> own = GetComponentsInChildren<DownloadableObject>(true);
    for (const DlcObject& object : objects) {
        if (std::ranges::count(own, object.objectName, &DownloadableObject::objectName)) continue;
        if (iOSManager::IsIOS() && Lower(object.objectName).starts_with("toilet")) continue;
        GameObject& made = Instantiate(*itemPrefab, itemsParent.Get());
        made.name = object.objectName + "Card";
        made.GetTransform().SetAsFirstSibling();
        auto& card = *made.GetComponent<DownloadableObject>();
        card.objectName = object.objectName;
        card.category = object.category;
        card.isNew = object.isNew;
    }
    for (DownloadableObject* card : GetComponentsInChildren<DownloadableObject>(true)) {
        if (!card->gameObject.ActiveSelf()) continue;
        downloadableObjects.emplace_back(card);
        const GameObjectType type = ConvertStringToEnum(card->objectName);
        if (loaded && std::ranges::count(loaded->loadedObjects, type)) card->SetToLoadedMode();
    }
    for (MarkNew* badge : GetComponentsInChildren<MarkNew>(true)) {  // rooms have no NewMarksManager
        badge->Initialize();
        badge->TrySwitchNewMark();
    }
}

void DlcManager::UpdateAdsInObjects() {
    for (const auto& card : downloadableObjects) {
        if (!card) continue;
        card->rewardsToOpen = 0;
        card->UpdateIcons();
    }
}

// --- What the player has ---

std::optional<LoadedShopObjects> DlcManager::ReadJson() {
    if (!Files::Exists(filePath())) Log::Info("File doesen't exists");
    return RecordFile::Load<LoadedShopObjects>(filePath());
}

std::string DlcManager::AddLoadedObjectToJson(const PackRef& bundle) {
    const std::vector<GameObject*> templates = bundle->LoadAll<GameObject>();
    GameObject* found = nullptr;
    for (const bool complete : {true, false})
        for (GameObject* each : templates)
            if (!found && ConvertStringToEnum(each->name) != GameObjectType::None &&
                (!complete || each->GetComponent<SaveObject>()))
                found = each;
    if (!found) return "DLC bundle " + bundle->Name() + " does not contain a valid GameObjectType prefab";

    const GameObjectType type = ConvertStringToEnum(found->name);
    const auto add = [&](LoadedShopObjects& stored) {
        const bool isNew = std::ranges::count(stored.loadedObjects, type) == 0;
        if (isNew) stored.loadedObjects.push_back(type);
        return isNew;
    };
    if (RecordFile::Change<LoadedShopObjects>(filePath(), add) == Storing::Failed)
        return "LoadedBundles cannot be stored";
    if (GameObjectManager* registry = GameObjectManager::Instance()) {
        registry->gameObjectConfig->cashedGameObjects[type] = Ref<GameObject>(found);
        registry->UpdateDownloadContent();
    }
    return {};
}

std::vector<GameObjectType> DlcManager::GetShopCharacters() const {
    const auto loaded = Files::Exists(filePath()) ? ReadJson() : std::nullopt;
    std::vector<GameObjectType> characters;
    for (const auto& card : downloadableObjects) {
        const GameObjectType type = card ? ConvertStringToEnum(card->objectName) : GameObjectType::None;
        const bool fights = card && (card->category == ChapterType::Enemies || card->category == ChapterType::Allies);
        if (fights && loaded && std::ranges::count(loaded->loadedObjects, type)) characters.push_back(type);
    }
    return characters;
}

}  // namespace game
