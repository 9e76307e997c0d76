#pragma once

#include <optional>
#include <vector>

#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace game {

// The looks that a player can choose, by categories. The numbers are stored and sent.
struct SkinsSelectionConfig {
    enum class SkinCategoryTypes { Skins, Weapon, Physgun, Crowbar };

    // Where this device keeps which ones he has chosen.
    static Files::Path SkinsSettingsFilePath() { return Files::Root() / "SkinsSettings"; }
};

// What he has chosen in one category.
struct SavedSkinsPreset {
    SkinsSelectionConfig::SkinCategoryTypes categoryType = SkinsSelectionConfig::SkinCategoryTypes::Skins;
    int selectedSkinNumber = 0;

    RECORD_FIELDS(categoryType, selectedSkinNumber)

    // Nothing when the file is missing or damaged.
    static std::optional<std::vector<SavedSkinsPreset>> LoadAll();
    // The first one of the category.
    static std::optional<int> Find(const std::vector<SavedSkinsPreset>& saved,
                                   SkinsSelectionConfig::SkinCategoryTypes category);
};

}  // namespace game
