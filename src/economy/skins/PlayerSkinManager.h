#pragma once

#include <string>

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// Changes what the player on this device wears and holds.
struct PlayerSkinManager {
    using Category = SkinsSelectionConfig::SkinCategoryTypes;

    static inline Static<Event<Category>> OnSkinChanged;

    // Only here: his room learns it from his SkinsSyncManager.
    static void ChangeSkin(Category type, int skinNumber);

    // Puts on what he has just bought or earned, for all in his room to see. Nothing happens for what brings no skin.
    static void WearItem(Category type, const std::string& coinsItemId);
    static void WearReward(Category type, const std::string& rewardId);
};

}  // namespace game
