#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "core/Singleton.h"
#include "engine/data/Json.h"
#include "engine/data/Packs.h"
#include "menu/MarkNew.h"

namespace game {

struct CatalogueRow;
class DownloadableObject;

// List of the types that the player has downloaded, stored in the file "LoadedBundles".
struct LoadedShopObjects {
    std::vector<GameObjectType> loadedObjects;

    RECORD_FIELDS(loadedObjects)
};

// An item of the shop.
struct DlcObject {
    std::string objectName;  // name of the item's type; in small letters, that of its pack
    ChapterType category = ChapterType::Downloadable;
    bool isNew = false;
};

// The shop for content that is downloaded when the player wants it: a panel of the main menu.
class DlcManager : public NewestSingleton<DlcManager>, public IActivateBeforeMarks {
public:
    static std::filesystem::path filePath();
    // The tab of the spawn menu with this item. The item is hidden there until it was downloaded.
    static ChapterType TabOf(const CatalogueRow& row);

    // --- Designer's values ---
    std::vector<DlcObject> objects;
    Ref<Transform> itemsParent;
    Ref<GameObject> itemPrefab;

    std::vector<Ref<DownloadableObject>> downloadableObjects;  // the cards

    bool DownloadableObjectsContainsObject(GameObjectType type) const { return Find(type) != nullptr; }
    static ChapterType GetCategoryByGameObjectType(GameObjectType type);
    // Returns nothing if the file is missing or damaged.
    static std::optional<LoadedShopObjects> ReadJson();
    static GameObjectType ConvertStringToEnum(std::string_view goName);
    // Takes the template out of a pack and stores that the player has it. Returns an error text, or nothing.
    static std::string AddLoadedObjectToJson(const PackRef& bundle);
    std::vector<GameObjectType> GetShopCharacters() const;  // downloaded characters that the player has
    void UpdateAdsInObjects();  // lets every download start at the first tap; not called at present

    void AwakeSingleton() override { BuildList(); }
    void ActivateBeforeMarks() override;
    void OnEnable() override;

private:
    const DlcObject* Find(GameObjectType type) const;
    void BuildList();

    bool oneTime = false;
};

}  // namespace game
