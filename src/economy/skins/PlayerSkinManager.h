#pragma once

#include <string>

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// Changes the skins of this device's player and of what he holds.
struct PlayerSkinManager {
    using Category = SkinsSelectionConfig::SkinCategoryTypes;

    static inline Static<Event<Category>> OnSkinChanged;

    // Changes the skin on this device only. SkinsSyncManager tells the other players of the room.
    static void ChangeSkin(Category type, int skinNumber);

    // Put on what the player has just bought or earned, visible to all players of his room. They do nothing if it isn't
    // a skin.
    static void WearItem(Category type, const std::string& coinsItemId);
    static void WearReward(Category type, const std::string& rewardId);
};

}  // namespace game
