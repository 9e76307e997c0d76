#include "economy/skins/PlayerSkinManager.h"

#include <algorithm>

#include "engine/base/World.h"
#include "online/session/NetCore.h"
#include "online/session/SkinsSyncManager.h"

namespace game {

// Another screen may have stored something since: the file is read anew.
void PlayerSkinManager::ChangeSkin(Category type, int skinNumber) {
    std::vector<SavedSkinsPreset> saved = SavedSkinsPreset::LoadAll().value_or(std::vector<SavedSkinsPreset>());
    for (const Category each : {Category::Skins, Category::Weapon, Category::Physgun, Category::Crowbar})
        if (!SavedSkinsPreset::Find(saved, each)) saved.push_back({each, 0});
    std::ranges::find(saved, type, &SavedSkinsPreset::categoryType)->selectedSkinNumber = skinNumber;
    SavedSkinsPreset::SaveAll(saved);
    OnSkinChanged->Raise(type);
}

static void Wear(PlayerSkinManager::Category type, std::string SkinsSelectionConfig::Skin::*source,
                 const std::string& id) {
    const auto* category = SkinsSelectionConfig::Instance().GetCategoryByType(type);
    const auto skin = std::ranges::find(category->skins, id, source);
    if (id.empty() || skin == category->skins.end() || skin->skinId == 0) return;
    PlayerSkinManager::ChangeSkin(type, skin->skinId);
    if (!TarnwickOnline::NetCore::IsOnline()) return;
    for (SkinsSyncManager* looks : FindComponents<SkinsSyncManager>(true))
        looks->ReloadSkins();  // only his own does, also while he drives
}

void PlayerSkinManager::WearItem(Category type, const std::string& coinsItemId) {
    Wear(type, &SkinsSelectionConfig::Skin::CoinsItemId, coinsItemId);
}

void PlayerSkinManager::WearReward(Category type, const std::string& rewardId) {
    Wear(type, &SkinsSelectionConfig::Skin::RerwardId, rewardId);
}

}  // namespace game
