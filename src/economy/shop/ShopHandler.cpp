/*
 * Answers whether an item is bought and records new purchases, both through one list that is
 * loaded on first use and then shared by all callers.
 */
#include "economy/shop/ShopHandler.h"

#include <optional>

#include "core/JSONDataService.h"
#include "economy/shop/ShopPersistentDataService.h"

namespace game {

// Returns the list of bought items. It contains from the start all items that aren't sold (IsInap).
static ShopPersistentDataService& Bought() {
    static const Static<std::optional<ShopPersistentDataService>> bought;
    // Later calls end here, so the items that aren't sold are added just once in the life of the
    // list.
    if (*bought) return **bought;
    bought->emplace(std::make_unique<JSONDataService>());
    for (const auto& tab : ShopItemsConfig::Instance().ShopItemsData)
        for (const ShopItemData& item : tab.ShopItemsData)
            if (item.IsInap) (*bought)->AddPurchasedItem(item.Id);
    return **bought;
}

bool ShopHandler::IsPurchased(const std::string& id) { return Bought().IsItemPurchased(id); }

// Hands the result of storing back to the caller; PurchaseItem passes it on to the payment.
Storing ShopHandler::SavePurchased(const std::string& id) { return Bought().AddPurchasedItem(id); }

ShopItemType ShopHandler::ConvertSkinCategoryToShopItemType(SkinsSelectionConfig::SkinCategoryTypes skinCategory) {
    switch (skinCategory) {
        case SkinsSelectionConfig::SkinCategoryTypes::Physgun: return ShopItemType::GravyGun;
        case SkinsSelectionConfig::SkinCategoryTypes::Crowbar: return ShopItemType::Crowbar;
        default: return ShopItemType::None;
    }
}

}  // namespace game
