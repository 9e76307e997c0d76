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

// A category of the catalogue, with its types in the order of the menu.
struct ObjectsCategory {
    std::string name;  // for developers
    ChapterType categoryName = ChapterType::None;
    std::vector<GameObjectType> objectTypes;
};

// The objects that can be spawned, by category, and the packs that their templates come from. A type that is listed
// twice belongs to the first category.
class GameObjectConfig {
public:
    std::vector<ObjectsCategory> objectsCategories;
    std::vector<std::string> HideInIosCharacters;
    bool loadBundlesInEditor = false;  // makes the iOS edition load packs, too, instead of the built-in resources
    static inline Static<bool> isStandalone{false};  // true: all templates come from the built-in resources
    Event<std::string> OnPathCreated;                // raised with the path of each built-in template that is requested

    GameObjectConfig();  // reads assets/catalogue

    bool AllBundlesLoaded() const { return allBundlesLoaded; }
    // Returns null if there is none.
    const ObjectsCategory* FindCategory(ChapterType category) const;
    const ObjectsCategory* FindCategoryOf(GameObjectType type) const;
    std::string GetCategoryByItem(GameObjectType type) const;   // the name of the type's category; empty if it has none
    std::string GetAssetBundlePath(GameObjectType type) const;  // "Vehicles/WhiteCar"
    std::string GetPathByGameObject(std::string_view name) const;  // the path of the built-in template

    // Loads the packs of all categories at once, except the downloadable one.
    Task<> LoadAllBundlesAsync();
    // Returns null if the pack cannot be loaded. Packs stay loaded.
    Task<PackRef> LoadBundleAsync(std::string categoryName);
    // Returns at once, with a pack that is loaded already or was installed with the game.
    PackRef LoadBundle(const std::string& categoryName);
    // Returns the template, or null.
    Task<GameObject*> ConvertEnumToPrefab(GameObjectType type, std::string bundleId = {});
    GameObject* GetLoadedBundlePrefab(const std::string& bundleId);

    // --- Caches ---
    std::map<GameObjectType, Ref<GameObject>> cashedGameObjects;
    std::map<std::string, Ref<GameObject>> cashedLoadedBundlePrefabs;  // null for those that were not found
    std::map<std::string, PackRef> cashedBundles;

private:
    GameObject* BuiltIn(const std::string& path);

    bool allBundlesLoaded = false;
};

}  // namespace game
