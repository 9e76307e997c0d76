#include "catalogue/GameObjectConfig.h"

#include <algorithm>

#include "catalogue/Catalogue.h"
#include "content/Announcements.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/Lower.h"
#include "core/iOSManager.h"
#include "engine/base/Log.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"

namespace game {

namespace {

// The pack of a category that was installed with the game. Its templates are built from the catalogue.
class InstalledCategory : public Pack {
public:
    explicit InstalledCategory(std::string category) : Pack(Lower(category), ""), category(std::move(category)) {}

private:
    Made Make(std::type_index type, const std::string& path) override {
        if (type != typeid(GameObject)) return nullptr;
        GameObject* made = Resources().Load<GameObject>("PrefabsForLoad/" + category + "/" + path);
        return made ? std::make_shared<Ref<GameObject>>(made) : nullptr;
    }
    std::string category;
};

}  // namespace

GameObjectConfig::GameObjectConfig() {
    for (const CatalogueChapter& chapter : LoadCatalogue()) {
        ObjectsCategory category{std::string(NameOf(chapter.chapter)), chapter.chapter, {}};
        for (const auto& [type, row] : chapter.rows) category.objectTypes.push_back(type);
        objectsCategories.push_back(std::move(category));
    }
}

const ObjectsCategory* GameObjectConfig::FindCategory(ChapterType category) const {
    for (const ObjectsCategory& each : objectsCategories)
        if (each.categoryName == category) return &each;
    return nullptr;
}

const ObjectsCategory* GameObjectConfig::FindCategoryOf(GameObjectType type) const {
    for (const ObjectsCategory& category : objectsCategories)
        if (std::find(category.objectTypes.begin(), category.objectTypes.end(), type) != category.objectTypes.end())
            return &category;
    return nullptr;
}

std::string GameObjectConfig::GetCategoryByItem(GameObjectType type) const {
    const ObjectsCategory* category = FindCategoryOf(type);
    return category ? std::string(NameOf(category->categoryName)) : std::string();
}

std::string GameObjectConfig::GetAssetBundlePath(GameObjectType type) const {
    const std::string category = GetCategoryByItem(type);
    if (!category.empty()) return Format("{0}/{1}", category, NameOf(type));
    Log::Error(Format("Category not found for GameObjectType: {0}", NameOf(type)));
    return {};
}

std::string GameObjectConfig::GetPathByGameObject(std::string_view name) const {
    for (const ObjectsCategory& category : objectsCategories) {
        const std::string path = Format("PrefabsForLoad/{0}/{1}", NameOf(category.categoryName), name);
        if (Resources().Load<GameObject>(path)) return path;
    }
    Log::Error("Object " + std::string(name) + " isn't found in Recourses");
    return {};
}

Task<> GameObjectConfig::LoadAllBundlesAsync() {
    if (iOSManager::IsIOS()) {
        allBundlesLoaded = true;
        co_return;
    }
    std::vector<Task<PackRef>> loads;
    for (const ObjectsCategory& category : objectsCategories)
        if (category.categoryName != ChapterType::Downloadable)
            loads.push_back(LoadBundleAsync(std::string(NameOf(category.categoryName))));
    try {
        for (const Task<PackRef>& load : loads) co_await load;
        allBundlesLoaded = true;
    } catch (const std::exception& error) {
        LoggerHelper::LogError(Format("Exception while loading bundles: {0}", error.what()));
        allBundlesLoaded = false;
    }
}

Task<PackRef> GameObjectConfig::LoadBundleAsync(std::string categoryName) {
    if (const auto cached = cashedBundles.find(categoryName); cached != cashedBundles.end()) co_return cached->second;
    const std::shared_ptr<PackRequest> request = Platform().packs.Retrieve(Lower(categoryName));
    while (!request->IsDone()) co_await NextFrame();
    PackRef pack;
    if (request->Error() == "PackUnavailable") {  // there is no download, as the pack was installed with the game
        pack = std::make_shared<InstalledCategory>(categoryName);
    } else if (!request->Error().empty()) {
        Log::Error(Format("Failed to load AssetBundle '{0}'. Error: {1}", categoryName, request->Error()));
        co_return nullptr;
    } else {
        pack = Packs().Open(request->Path());
    }
    if (!pack) {
        Log::Error("AssetBundle '" + categoryName + "' is null.");
        co_return nullptr;
    }
    // Keeps the first pack if another request has loaded it meanwhile.
    co_return cashedBundles.emplace(categoryName, pack).first->second;
}

PackRef GameObjectConfig::LoadBundle(const std::string& categoryName) {
    if (const auto cached = cashedBundles.find(categoryName); cached != cashedBundles.end()) return cached->second;
    const auto category = EnumFromName<ChapterType>(categoryName);
    if (!category || !FindCategory(*category)) {
        Log::Error("Failed to load AssetBundle!");
        return nullptr;
    }
    return cashedBundles[categoryName] = std::make_shared<InstalledCategory>(categoryName);
}

GameObject* GameObjectConfig::BuiltIn(const std::string& path) {
    OnPathCreated(path);
    return Resources().Load<GameObject>(path);
}

Task<GameObject*> GameObjectConfig::ConvertEnumToPrefab(GameObjectType type, std::string bundleId) {
    if (type == GameObjectType::LoadedBundle) co_return GetLoadedBundlePrefab(bundleId);
    if (const auto cached = cashedGameObjects.find(type); cached != cashedGameObjects.end()) {
        if (cached->second) co_return cached->second.Get();
        cashedGameObjects.erase(cached);
    }
    const std::string category = GetCategoryByItem(type), name(NameOf(type));
    if (iOSManager::IsIOS() && category == "Vorlims") co_return BuiltIn("iOS/Content/Prefabs/Vorlims/" + name);
    GameObject* found = nullptr;
    try {
        const std::string path = Format("PrefabsForLoad/{0}/{1}", category, name);
        if (*isStandalone) {
            LoggerHelper::Log(path);
            found = BuiltIn(path);
        } else if (!iOSManager::IsIOS() || loadBundlesInEditor) {
            const PackRef pack = co_await LoadBundleAsync(category);
            found = pack ? pack->Load<GameObject>(name) : nullptr;
        } else {
            found = BuiltIn(path);
        }
    } catch (const std::exception& error) {
        LoggerHelper::LogError(std::string("ConvertEnumToPrefab error: ") + error.what());
    }
    if (found) cashedGameObjects[type] = Ref<GameObject>(found);
    co_return found;
}

GameObject* GameObjectConfig::GetLoadedBundlePrefab(const std::string& bundleId) {
    const auto cached = cashedLoadedBundlePrefabs.find(bundleId);
    if (cached != cashedLoadedBundlePrefabs.end()) return cached->second.Get();
    GameObject* found = Veltro::Services::PSA::Announcements::GetObjectPrefab(bundleId);
    cashedLoadedBundlePrefabs[bundleId] = Ref<GameObject>(found);
    if (!found) LoggerHelper::LogError("Couldn't find prefab for loaded bundle " + bundleId + ".");
    return found;
}

}  // namespace game
