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

void LoadSkinPresetBase::OnEnable() {
    if (!block && (categoryType == Category::Physgun || categoryType == Category::Crowbar)) LoadSkin();
    PlayerSkinManager::OnSkinChanged->Add(*this, &LoadSkinPresetBase::OnSkinChanged);
}

void LoadSkinPresetBase::Start() {
    if (!block && !_loaded) LoadSkin();
}

void LoadSkinPresetBase::OnDisable() { PlayerSkinManager::OnSkinChanged->RemoveAll(*this); }

void LoadSkinPresetBase::OnSkinChanged(Category category) {
    if (!block && category == categoryType) LoadSkin();
}

}  // namespace game
