#include "online/lobby/MultiplayerLobbySkinSelectionUtility.h"

#include <algorithm>

#include "engine/base/EnumNames.h"
#include "online/lobby/MultiplayerLobbyRealtimeUtility.h"

namespace game::TarnwickOnline {

constexpr const char* keyBegin = "LobbySkin_";

std::string MultiplayerLobbySkinSelectionUtility::GetSkinPropertyKey(Category category) {
    return keyBegin + std::to_string(int(category));
}

bool MultiplayerLobbySkinSelectionUtility::HasSkinProperties(const ValueTable& properties) {
    return std::ranges::any_of(properties, [](const auto& property) {
        const auto key = property.first.template To<std::string>();
        return key && key->starts_with(keyBegin);
    });
}

std::vector<SavedSkinsPreset> MultiplayerLobbySkinSelectionUtility::LoadSavedPresetsOrDefaults() {
    std::vector<SavedSkinsPreset> presets;
    for (const Category category : EnumValues<Category>()) presets.push_back({category, 0});
    const auto saved = SavedSkinsPreset::LoadAll();
    if (!saved) return presets;
    for (SavedSkinsPreset& preset : presets)
        for (const SavedSkinsPreset& chosen : *saved)
            if (chosen.categoryType == preset.categoryType) preset = chosen;
    return presets;
}

ValueTable MultiplayerLobbySkinSelectionUtility::BuildSavedSkinProperties() {
    ValueTable properties;
    for (const SavedSkinsPreset& preset : LoadSavedPresetsOrDefaults())
        properties.Set(GetSkinPropertyKey(preset.categoryType), preset.selectedSkinNumber);
    return properties;
}

std::optional<int> MultiplayerLobbySkinSelectionUtility::TryGetSavedSkinNumber(const ValueTable& properties,
                                                                               Category category) {
    return MultiplayerLobbyRealtimeUtility::TryConvertToInt(properties.Get<Value>(GetSkinPropertyKey(category)));
}

std::optional<int> MultiplayerLobbySkinSelectionUtility::TryGetSavedSkinNumber(const Player& player,
                                                                               Category category) {
    const bool isTold = player.Properties().Has(GetSkinPropertyKey(category));
    return TryGetSavedSkinNumber(isTold || !player.IsMe() ? player.Properties() : BuildSavedSkinProperties(), category);
}

}  // namespace game::TarnwickOnline
