#pragma once

#include <string>

#include "economy/shop/ShopItemsConfig.h"
#include "engine/data/Stored.h"

namespace game {

// What the player has bought for coins, for all of the game. The ids are those of ShopItemsConfig.
struct ShopHandler {
    static bool IsPurchased(const std::string& id);
    static Storing SavePurchased(const std::string& id);

    // `None` for the categories that aren't sold.
    static ShopItemType ConvertSkinCategoryToShopItemType(SkinsSelectionConfig::SkinCategoryTypes skinCategory);
};

}  // namespace game
