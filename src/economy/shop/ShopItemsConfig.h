#pragma once

#include <string>
#include <vector>

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/Static.h"

namespace game {

enum class ShopItemType { None, Character, GravyGun, Crowbar };

// One item that is sold for coins.
struct ShopItemData {
    std::string Id;       // for a character its GameObjectType, for a skin its CoinsItemId
    std::string Name;     // name that the player reads
    std::string Type;     // shown instead of the name if it isn't empty: "Enemy" or another kind of character
    bool IsInap = false;  // isn't sold, since all players have it
    int PriceCoins = 0;
    int SkinId = 0;  // number of the skin that the item is, or 0

    RECORD_FIELDS(Id, Name, Type, IsInap, PriceCoins, SkinId)
};

// All items that the shop sells: assets/Configs/ShopItems.json.
struct ShopItemsConfig {
    struct ShopItemDataTab {
        ShopItemType Type = ShopItemType::None;
        std::vector<ShopItemData> ShopItemsData;  // in the order in which they are shown
    };
    std::vector<ShopItemDataTab> ShopItemsData;

    static const ShopItemsConfig& Instance();

    // Return null for an item that the shop doesn't sell.
    const ShopItemData* GetShopItemData(ShopItemType type, const std::string& id) const;
    const ShopItemData* GetShopSkinData(ShopItemType type, int skinId) const;
};

}  // namespace game
