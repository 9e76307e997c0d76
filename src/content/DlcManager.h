#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "catalogue/GameObjectType.h"
#include "core/Singleton.h"
#include "engine/data/Json.h"

namespace game {

struct CatalogueRow;

// What the player has downloaded: the file "LoadedBundles".
struct LoadedShopObjects {
    std::vector<GameObjectType> loadedObjects;

    RECORD_FIELDS(loadedObjects)
};

// Content that is downloaded when the player wants it.
class DlcManager : public NewestSingleton<DlcManager> {
public:
    struct Entry {
        std::string objectName;
        ChapterType category = ChapterType::Downloadable;
    };

    static std::filesystem::path filePath();
    // Of the spawn menu: where the item stands, hidden until its content is here.
    static ChapterType TabOf(const CatalogueRow& row);

    std::vector<Entry> objects;

    bool DownloadableObjectsContainsObject(GameObjectType type) const { return Find(type) != nullptr; }
    ChapterType GetCategoryByGameObjectType(GameObjectType type) const;
    // Nothing when the file is missing or damaged.
    static std::optional<LoadedShopObjects> ReadJson();

private:
    const Entry* Find(GameObjectType type) const;
};

}  // namespace game
