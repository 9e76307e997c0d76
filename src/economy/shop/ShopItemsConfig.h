#pragma once

#include <string>
#include <vector>

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/Static.h"

namespace game {

enum class ShopItemType { None, Character, GravyGun, Crowbar };

// Something that is sold for coins.
struct ShopItemData {
    std::string Id;       // of a character its GameObjectType, of a skin what its CoinsItemId says
    std::string Name;     // as the player reads it
    std::string Type;     // stands in its place: "Enemy" or another kind of character
    bool IsInap = false;  // is not sold: everybody has it
    int PriceCoins = 0;
    int SkinId = 0;  // the skin that it is, 0 for none

    RECORD_FIELDS(Id, Name, Type, IsInap, PriceCoins, SkinId)
};

// What the shop sells: assets/Configs/ShopItems.json.
struct ShopItemsConfig {
    struct ShopItemDataTab {
        ShopItemType Type = ShopItemType::None;
        std::vector<ShopItemData> ShopItemsData;  // as they are shown
    };
    std::vector<ShopItemDataTab> ShopItemsData;

    static const ShopItemsConfig& Instance();

    // Null for what it doesn't sell.
    const ShopItemData* GetShopItemData(ShopItemType type, const std::string& id) const;
    const ShopItemData* GetShopSkinData(ShopItemType type, int skinId) const;
};

}  // namespace game
