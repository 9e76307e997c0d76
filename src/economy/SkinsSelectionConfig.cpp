#include "economy/SkinsSelectionConfig.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace game {

std::optional<std::vector<SavedSkinsPreset>> SavedSkinsPreset::LoadAll() {
    const auto text = Files::Read(SkinsSelectionConfig::SkinsSettingsFilePath());
    if (!text) return {};
    std::string problem;
    auto saved = PlainJson::Read<std::vector<SavedSkinsPreset>>(*text, &problem);
    if (!saved) Log::Warning("The chosen skins cannot be read: " + problem);
    return saved;
}

std::optional<int> SavedSkinsPreset::Find(const std::vector<SavedSkinsPreset>& saved,
                                          SkinsSelectionConfig::SkinCategoryTypes category) {
    const auto found = std::ranges::find(saved, category, &SavedSkinsPreset::categoryType);
    return found == saved.end() ? std::nullopt : std::optional(found->selectedSkinNumber);
}

}  // namespace game
