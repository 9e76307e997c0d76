#include "economy/skins/PlayerSkinManager.h"

#include <algorithm>

#include "core/GameStatus.h"
#include "engine/base/World.h"
#include "online/session/SkinsSyncManager.h"

namespace game {

void PlayerSkinManager::ChangeSkin(Category type, int skinNumber) {
    SavedSkinsPreset::Choose({{type, skinNumber}});
    OnSkinChanged->Raise(type);
}

static void Wear(PlayerSkinManager::Category type, std::string SkinsSelectionConfig::Skin::*source,
                 const std::string& id) {
    const auto* category = SkinsSelectionConfig::Instance().GetCategoryByType(type);
    const auto skin = std::ranges::find(category->skins, id, source);
    if (id.empty() || skin == category->skins.end() || skin->skinId == 0) return;
    PlayerSkinManager::ChangeSkin(type, skin->skinId);
    if (!GameStatus::IsOnline()) return;
    for (SkinsSyncManager* looks : FindComponents<SkinsSyncManager>(true))
        looks->ReloadSkins();  // only the one of this device's player has an effect, also while he drives
}

void PlayerSkinManager::WearItem(Category type, const std::string& coinsItemId) {
    Wear(type, &SkinsSelectionConfig::Skin::CoinsItemId, coinsItemId);
}

void PlayerSkinManager::WearReward(Category type, const std::string& rewardId) {
    Wear(type, &SkinsSelectionConfig::Skin::RerwardId, rewardId);
}

}  // namespace game
