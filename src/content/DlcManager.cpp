#include "content/DlcManager.h"

#include "catalogue/Catalogue.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"

namespace game {

std::filesystem::path DlcManager::filePath() { return Files::Root() / "LoadedBundles"; }

ChapterType DlcManager::TabOf(const CatalogueRow& row) {
    if (row.archetype == "humanoid" || row.archetype == "creature") return ChapterType::Enemies;
    if (row.archetype == "animal") return ChapterType::Animals;
    if (row.archetype == "vehicle" || row.archetype == "craft") return ChapterType::Vehicles;
    return ChapterType::Buildings;
}

const DlcManager::Entry* DlcManager::Find(GameObjectType type) const {
    for (const Entry& entry : objects)
        if (entry.objectName == NameOf(type)) return &entry;
    return nullptr;
}

ChapterType DlcManager::GetCategoryByGameObjectType(GameObjectType type) const {
    const Entry* entry = Find(type);
    return entry ? entry->category : ChapterType::None;
}

std::optional<LoadedShopObjects> DlcManager::ReadJson() {
    std::string problem;
    const auto text = Files::Read(filePath(), &problem);
    if (!text) {
        Log::Info("File doesen't exists");
        return {};
    }
    auto read = PlainJson::Read<LoadedShopObjects>(*text, &problem);
    if (!problem.empty()) Log::Error("LoadedBundles: " + problem);
    return read;
}

}  // namespace game
