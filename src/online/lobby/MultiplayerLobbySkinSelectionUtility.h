#pragma once

#include <optional>
#include <string>
#include <vector>

#include "economy/skins/LoadSkinPresetBase.h"
#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// The skins that a player has chosen travel to the others as properties of his: "LobbySkin_" and the number of the
// category.
struct MultiplayerLobbySkinSelectionUtility {
    using Category = SkinsSelectionConfig::SkinCategoryTypes;

    static std::string GetSkinPropertyKey(Category category);
    static bool HasSkinProperties(const ValueTable& properties);

    // One for each category; the first skin where he has chosen none.
    static std::vector<SavedSkinsPreset> LoadSavedPresetsOrDefaults();
    static ValueTable BuildSavedSkinProperties();

    // Nothing where there is no number.
    static std::optional<int> TryGetSavedSkinNumber(const ValueTable& properties, Category category);
    // Of the player on this device also before he has told the others.
    static std::optional<int> TryGetSavedSkinNumber(const Player& player, Category category);
};

}  // namespace game::TarnwickOnline
