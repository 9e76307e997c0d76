#include "economy/shop/ShopPersistentDataService.h"

#include <algorithm>

namespace game {

bool ShopPersistentDataService::IsItemPurchased(const std::string& id) const {
    return std::ranges::count(_data->PurchasedItems, id) > 0;
}

Storing ShopPersistentDataService::AddPurchasedItem(const std::string& id) {
    if (IsItemPurchased(id)) return Storing::Unneeded;
    return _data.Try([&](ShopPersistentData& data) {
        if (std::ranges::count(data.PurchasedItems, id) > 0) return false;
        data.PurchasedItems.push_back(id);
        return true;
    });
}

}  // namespace game
