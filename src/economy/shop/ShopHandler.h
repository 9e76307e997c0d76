#pragma once

#include <string>

#include "economy/shop/ShopItemsConfig.h"
#include "engine/data/Stored.h"

namespace game {

// Knows what the player has bought for coins, in all modes of the game. The ids are those of ShopItemsConfig.
struct ShopHandler {
    static bool IsPurchased(const std::string& id);
    static Storing SavePurchased(const std::string& id);

    // Returns `None` for categories that the shop doesn't sell.
    static ShopItemType ConvertSkinCategoryToShopItemType(SkinsSelectionConfig::SkinCategoryTypes skinCategory);
};

}  // namespace game
