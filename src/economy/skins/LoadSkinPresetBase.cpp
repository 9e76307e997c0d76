#include "economy/skins/LoadSkinPresetBase.h"

#include "core/RecordFile.h"
#include "economy/skins/PlayerSkinManager.h"

namespace game {

using Category = SkinsSelectionConfig::SkinCategoryTypes;

void LoadSkinPresetBase::LoadSkin() {
    const Files::Path path = SkinsSelectionConfig::SkinsSettingsFilePath();
    if (!Files::Exists(path)) {
        std::vector<SavedSkinsPreset> first;
        for (const Category category : {Category::Skins, Category::Weapon, Category::Physgun, Category::Crowbar})
            first.push_back({category, 0});
        RecordFile::Save(path, first);
        return;
    }
    const auto saved = SavedSkinsPreset::LoadAll();
    SkinNumber = saved ? SavedSkinsPreset::Find(*saved, categoryType).value_or(0) : 0;
    SetSkin(SkinNumber, 0);
}

// Listens from the start, since the player may change the skin while this object is switched off.
void LoadSkinPresetBase::Wake() { PlayerSkinManager::OnSkinChanged->Add(*this, &LoadSkinPresetBase::OnSkinChanged); }

void LoadSkinPresetBase::OnEnable() {
    if (!block && (categoryType == Category::Physgun || categoryType == Category::Crowbar)) LoadSkin();
}

void LoadSkinPresetBase::Start() {
    if (!block && !_loaded) LoadSkin();
}

void LoadSkinPresetBase::OnSkinChanged(Category category) {
    if (!block && category == categoryType) LoadSkin();
}

}  // namespace game
