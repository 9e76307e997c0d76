#pragma once

#include <optional>
#include <string>
#include <vector>

#include "economy/skins/LoadSkinPresetBase.h"
#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// The skins that a player has chosen are sent to the others as properties of the player. The key is "LobbySkin_" and
// the number of the category.
struct MultiplayerLobbySkinSelectionUtility {
    using Category = SkinsSelectionConfig::SkinCategoryTypes;

    static std::string GetSkinPropertyKey(Category category);
    static bool HasSkinProperties(const ValueTable& properties);

    // Returns one skin for each category: the one that the player has chosen, or else the first.
    static std::vector<SavedSkinsPreset> LoadSavedPresetsOrDefaults();
    static ValueTable BuildSavedSkinProperties();

    // Returns nothing if the properties contain no number for the category.
    static std::optional<int> TryGetSavedSkinNumber(const ValueTable& properties, Category category);
    // For this device's player it also works before his skins are among his properties.
    static std::optional<int> TryGetSavedSkinNumber(const Player& player, Category category);
};

}  // namespace game::TarnwickOnline
