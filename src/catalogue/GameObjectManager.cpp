#include "catalogue/GameObjectManager.h"

#include <algorithm>

#include "catalogue/Catalogue.h"
#include "catalogue/ChooseButton.h"
#include "catalogue/IGravityGun.h"
#include "catalogue/MainKelvaryPanel.h"
#include "content/AssetBundlesTools.h"
#include "content/DlcManager.h"
#include "core/CustomGameplayTools.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "core/Lower.h"
#include "core/ModeRules.h"
#include "core/iOSManager.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "online/building/GameInputHandler.h"
#include "online/session/NetPlayer.h"
#include "online/vehicles/RoomVehicles.h"
#include "player/LocalPlayer.h"
#include "world/BuildingComponent.h"

namespace game {

void GameObjectManager::AwakeSingleton() {
    const auto ownOr = [](MaterialRef& material, const char* name, Color color, Color glow) {
        if (material) return;
        material = std::make_shared<Material>(name, color);
        material->glow = glow;
    };
    ownOr(freezeMaterial, "Ice", {0.55f, 0.85f, 1}, {0.10f, 0.26f, 0.36f});
    ownOr(freezeLavaMaterial, "Lava", {0.30f, 0.12f, 0.10f}, {0.55f, 0.13f, 0.02f});
    ownOr(freezeSpriteMaterial, "Ice picture", {0.6f, 0.85f, 1}, Color::Black);
    ownOr(freezeLavaSpriteMaterial, "Lava picture", {1, 0.45f, 0.3f}, Color::Black);
    if (!ropePrefab) ropePrefab = Resources().Load<GameObject>("Prefabs/Tools/Rope");
    if (!railPrefab) railPrefab = Resources().Load<GameObject>("Prefabs/Tools/Rail");
    if (!kelvaryBuilder) kelvaryBuilder = Resources().Load<GameObject>("Prefabs/Tools/KelvaryBuilder");
    if (!blackHole) blackHole = Resources().Load<GameObject>("Prefabs/Tools/BlackHole");
    if (!gameObjectConfig) gameObjectConfig = std::make_shared<GameObjectConfig>();
    gameObjectConfig->LoadAllBundlesAsync();
}

// --- Templates ---

ChapterType GameObjectManager::GetCategoryByType(game::GameObjectType type) const {
    const ObjectsCategory* category = gameObjectConfig->FindCategoryOf(type);
    return category ? category->categoryName : ChapterType::None;
}

const ObjectsCategory* GameObjectManager::GetCategoryByName(std::string_view name) const {
    for (const ObjectsCategory& category : gameObjectConfig->objectsCategories)
        if (NameOf(category.categoryName) == name) {
            LoggerHelper::Log(NameOf(category.categoryName));
            return &category;
        }
    return nullptr;
}

namespace {

bool IsAvailable(GameObjectType type) {
    // On a map the spawn panel shows only what the player has, and that includes downloads that he has earned there.
    const DlcManager* downloads = CustomGameplayTools::IsSceneActive("MainMenu") ? DlcManager::Instance() : nullptr;
    if (!downloads || !downloads->DownloadableObjectsContainsObject(type)) return true;
    if (Preferences().GetInt(Format("{0}Unlocked", NameOf(type))) == 1) return true;
    const auto loaded = Files::Exists(DlcManager::filePath()) ? DlcManager::ReadJson() : std::nullopt;
    return loaded && std::ranges::count(loaded->loadedObjects, type) > 0;
}

}  // namespace

Task<GameObject*> GameObjectManager::ConvertEnumToPrefab(game::GameObjectType type, std::string bundleId) {
    const std::shared_ptr<GameObjectConfig> config = gameObjectConfig;
    if (!IsAvailable(type)) co_return nullptr;
    if (type == game::GameObjectType::Piano) {
        if (GameObject* piano = Resources().Load<GameObject>("PrefabsForLoad/Downloadable/Piano")) {
            config->cashedGameObjects[type] = Ref<GameObject>(piano);
            co_return piano;
        }
    }
    GameObject* found = nullptr;
    try {
        found = co_await config->ConvertEnumToPrefab(type, bundleId);
    } catch (const std::exception& error) {
        LoggerHelper::LogError(std::string("[GameObjectManager] ConvertEnumToPrefab error: ") + error.what());
    }
    co_return found;
}

GameObject* GameObjectManager::ConvertEnumToPrefabPreloaded(game::GameObjectType type, const std::string& bundleId) {
    if (!IsAvailable(type)) return nullptr;
    if (type == game::GameObjectType::LoadedBundle) return gameObjectConfig->GetLoadedBundlePrefab(bundleId);
    const auto cached = gameObjectConfig->cashedGameObjects.find(type);
    if (cached != gameObjectConfig->cashedGameObjects.end()) return cached->second.Get();
    if (iOSManager::IsIOS() && GetCategoryByType(type) == ChapterType::Vorlims)
        return Resources().Load<GameObject>("iOS/Content/Prefabs/Vorlims/" + std::string(NameOf(type)));
    LoggerHelper::LogError(
        Format("[GameObjectManager] ConvertEnumToPrefabPreloaded() Couldn't find cashed prefab for "
               "GameObjectType {0}",
               NameOf(type)));
    return nullptr;
}

Task<GameObject*> GameObjectManager::GetRandomFromChapter(ChapterType category) {
    const ObjectsCategory* chapter = gameObjectConfig->FindCategory(category);
    if (!chapter || chapter->objectTypes.empty()) co_return nullptr;
    const game::GameObjectType type = Random().Pick(chapter->objectTypes);
    GameObject* found = nullptr;
    try {
        found = co_await gameObjectConfig->ConvertEnumToPrefab(type, "");
    } catch (const std::exception& error) {
        LoggerHelper::LogError(std::string("[GameObjectManager] GetRandomFromChapter error: ") + error.what());
    }
    co_return found;
}

PackRef GameObjectManager::FindLoadedAssetBundle(std::string_view name) const {
    PackRef found = Packs().Find(name);
    for (const auto& [category, pack] : gameObjectConfig->cashedBundles)
        if (!found && pack->Name() == name) found = pack;
    if (found) LoggerHelper::Log(found->Name());
    return found;
}

const MaterialRef& GameObjectManager::GetFreezeMaterial(FreezeType type) const {
    return type == FreezeType::Lava ? freezeLavaMaterial : freezeMaterial;
}

const MaterialRef& GameObjectManager::GetFreezeSpriteMaterial(FreezeType type) const {
    return type == FreezeType::Lava ? freezeLavaSpriteMaterial : freezeSpriteMaterial;
}

// --- What the player places next ---

GameObject* GameObjectManager::CurrentGoForSpawn() const {
    return currentItem.roomVehicle.empty() || GameStatus::IsOnline() ? currentGoForSpawn.Get() : nullptr;
}

Task<> GameObjectManager::SetCurrentGO(Placeable item, bool blockResetBuildingMode) {
    const int selection = ++selections;
    currentItem = std::move(item);
    currentGoForSpawn = {};
    const NetPlayer* player = NetPlayer::Instance();
    if (player && player->BuildingSystem) player->BuildingSystem->FollowPlayer();
    if (!currentItem.kelvarySaver.objects.empty()) {
        currentGoForSpawn = kelvaryBuilder;
    } else if (const RoomVehicle* vehicle = RoomVehicle::Find(currentItem.roomVehicle)) {
        currentGoForSpawn = Ref<GameObject>(Resources().Load<GameObject>("Network/" + vehicle->Template()));
    } else if (const game::GameObjectType type = CurrentType(); type != game::GameObjectType::None) {
        const Ref<GameObject> found(co_await ConvertEnumToPrefab(type, currentItem.Id));
        if (selection != selections) co_return;  // the player has selected something else meanwhile
        currentGoForSpawn = found;
        if (!found) {
            LoggerHelper::LogError(Format("Prefab for {0} is not loaded", NameOf(type)));
            currentItem = {};
        }
    }
    if (!blockResetBuildingMode) FollowBuildingMode();
}

void GameObjectManager::FollowBuildingMode() {
    const bool building = CurrentCategory() == ChapterType::Buildings && currentGoForSpawn &&
                          currentGoForSpawn->GetComponent<BuildingComponent>();
    const LocalPlayer* player = LocalPlayer::Instance();
    IGravityGun* gun = player ? player->GravityGun() : nullptr;
    if (!gun) return;
    if (gun->buildingMode && gun->currentBuildingComponent) gun->ResetBuildingComponent();
    if (building) gun->checkBuildingRoutine.Stop();
    gun->SwitchBuildingMode(building);
}

void GameObjectManager::LeaveConstructionKit() {
    if (!currentItem.constructionPart.empty()) SetCurrentGO(game::GameObjectType::None);
}

void GameObjectManager::SetCurrentGoWithWait(game::GameObjectType type) { StartRoutine(WaitForPlayer(type)); }

Routine GameObjectManager::WaitForPlayer(game::GameObjectType type) {
    while (!LocalPlayer::Instance()) co_await NextFrame();
    co_await SetCurrentGO(type);
}

// --- Downloadable content ---

void GameObjectManager::UpdateDownloadContent() {
    // In modes with roles nothing is downloaded: only objects that are loaded already can be used.
    const bool fetches = !ModeRules::Current().HasRoles();
    const auto downloads = Files::Exists(DlcManager::filePath()) ? DlcManager::ReadJson() : std::nullopt;
    auto& cache = gameObjectConfig->cashedGameObjects;
    const auto usable = [&](game::GameObjectType type) { return cache.contains(type) && cache[type]; };
    if (!downloads) {
        allLoaded = true;
    } else {
        amount = int(downloads->loadedObjects.size());
        loaded = int(std::ranges::count_if(downloads->loadedObjects, usable));
        allLoaded = loaded >= amount;
        for (const game::GameObjectType type : downloads->loadedObjects) {
            if (fetches || usable(type)) EnableButton(type, usable(type));
            if (!fetches || usable(type) || !coming.insert(type).second) continue;
            const Ref<GameObjectManager> self(this);
            Quorvant::AssetBundles::AssetBundlesTools::DownloadAssets(
                Lower(NameOf(type)),
                [self](const PackRef& pack, game::GameObjectType each) {
                    if (self) self->OnDownloaded(pack, each);
                },
                {},
                [self, type](const std::string&) {
                    if (self) self->coming.erase(type);
                },
                type);
        }
    }
    if (MainKelvaryPanel* panel = MainKelvaryPanel::Instance()) panel->RefreshBuildingsCategoryVisibility();
}

void GameObjectManager::OnDownloaded(const PackRef& pack, game::GameObjectType type) {
    coming.erase(type);
    if (GameObject* made = pack->Load<GameObject>(NameOf(type))) {
        gameObjectConfig->cashedGameObjects[type] = Ref<GameObject>(made);
        EnableButton(type, true);
    } else {
        gameObjectConfig->cashedGameObjects.erase(type);
    }
    if (MainKelvaryPanel* panel = MainKelvaryPanel::Instance()) panel->RefreshBuildingsCategoryVisibility();
    if (++loaded == amount) allLoaded = true;
}

void GameObjectManager::EnableButton(game::GameObjectType type, bool usable) {
    MainKelvaryPanel* panel = MainKelvaryPanel::Instance();
    ChooseButton* button = panel ? panel->FindButton(type) : nullptr;
    if (!button) return;
    if (!button->IsForThisPlay()) {
        button->gameObject.SetActive(false);
        return;
    }
    if (!ModeRules::Current().HasItem(DlcManager::GetCategoryByGameObjectType(type), *button)) return;
    if (Preferences().GetInt(Format("{0}BlockEnable", NameOf(type))) == 0) button->gameObject.SetActive(true);
    if (button->button) button->button->SetInteractable(usable);
}

}  // namespace game
