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

// What the player has downloaded: the file "LoadedBundles".
struct LoadedShopObjects {
    std::vector<GameObjectType> loadedObjects;

    RECORD_FIELDS(loadedObjects)
};

// Something that the shop offers.
struct DlcObject {
    std::string objectName;  // of its type; in small letters, that of its pack
    ChapterType category = ChapterType::Downloadable;
    bool isNew = false;
};

// The shop for content that is downloaded when the player wants it: a panel of the main menu.
class DlcManager : public NewestSingleton<DlcManager>, public IActivateBeforeMarks {
public:
    static std::filesystem::path filePath();
    // Of the spawn menu: where the item stands, hidden until its content is here.
    static ChapterType TabOf(const CatalogueRow& row);

    // --- Designer's values ---
    std::vector<DlcObject> objects;
    Ref<Transform> itemsParent;
    Ref<GameObject> itemPrefab;

    std::vector<Ref<DownloadableObject>> downloadableObjects;  // the cards
    LoadedShopObjects loadedBundles;                           // as it was read or written last

    bool DownloadableObjectsContainsObject(GameObjectType type) const { return Find(type) != nullptr; }
    ChapterType GetCategoryByGameObjectType(GameObjectType type) const;
    // Nothing when the file is missing or damaged.
    static std::optional<LoadedShopObjects> ReadJson();
    static GameObjectType ConvertStringToEnum(std::string_view goName);
    // Takes the template out of a pack and makes a note that the player has it. Answers what is wrong with it.
    std::string AddLoadedObjectToJson(const PackRef& bundle);
    std::vector<GameObjectType> GetShopCharacters() const;  // downloaded characters that the player has
    void UpdateAdsInObjects();                              // nothing costs ads any more

    void AwakeSingleton() override { BuildList(); }
    void ActivateBeforeMarks() override;
    void OnEnable() override;

private:
    const DlcObject* Find(GameObjectType type) const;
    void BuildList();

    bool oneTime = false;
};

}  // namespace game
