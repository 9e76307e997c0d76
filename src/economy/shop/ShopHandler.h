#pragma once

#include <string>

namespace game {

// What the player has bought for coins, for all of the game. The ids are those of ShopItemsConfig.
struct ShopHandler {
    static bool IsPurchased(const std::string& id);
    static void SavePurchased(const std::string& id);
};

}  // namespace game
