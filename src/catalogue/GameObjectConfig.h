#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/base/Event.h"
#include "engine/base/GameObject.h"
#include "engine/base/Static.h"
#include "engine/base/Task.h"
#include "engine/data/Packs.h"

namespace game {

// One category of the catalogue: its types in menu order.
struct ObjectsCategory {
    std::string name;  // for its makers
    ChapterType categoryName = ChapterType::None;
    std::vector<GameObjectType> objectTypes;
};

// What there is to be spawned, by category, and where its templates come from. A type that is listed twice belongs to
// the first category.
class GameObjectConfig {
public:
    std::vector<ObjectsCategory> objectsCategories;
    std::vector<std::string> HideInIosCharacters;
    bool loadBundlesInEditor = false;  // the iOS edition loads packs too, in place of the built-in resources
    static inline Static<bool> isStandalone{false};  // all templates come from the built-in resources
    Event<std::string> OnPathCreated;                // every path of a built-in template that is asked for

    GameObjectConfig();  // what assets/catalogue says

    bool AllBundlesLoaded() const { return allBundlesLoaded; }
    // Null when there is none.
    const ObjectsCategory* FindCategory(ChapterType category) const;
    const ObjectsCategory* FindCategoryOf(GameObjectType type) const;
    std::string GetCategoryByItem(GameObjectType type) const;      // its name; empty for none
    std::string GetAssetBundlePath(GameObjectType type) const;     // "Vehicles/WhiteCar"
    std::string GetPathByGameObject(std::string_view name) const;  // of the built-in template

    // The packs of all categories but the downloadable one, at once.
    Task<> LoadAllBundlesAsync();
    // Null when it does not come. A pack stays loaded.
    Task<PackRef> LoadBundleAsync(std::string categoryName);
    // At once, of what is loaded or was installed with the game.
    PackRef LoadBundle(const std::string& categoryName);
    // The template, or null.
    Task<GameObject*> ConvertEnumToPrefab(GameObjectType type, std::string bundleId = {});
    GameObject* GetLoadedBundlePrefab(const std::string& bundleId);

    // --- Caches ---
    std::map<GameObjectType, Ref<GameObject>> cashedGameObjects;
    std::map<std::string, Ref<GameObject>> cashedLoadedBundlePrefabs;  // also the missing ones
    std::map<std::string, PackRef> cashedBundles;

private:
    GameObject* BuiltIn(const std::string& path);

    bool allBundlesLoaded = false;
};

}  // namespace game
