#include "economy/shop/ShopPersistentDataService.h"

#include <algorithm>

namespace game {

ShopPersistentDataService::ShopPersistentDataService(std::unique_ptr<IPersistentDataService> dataService)
    : _dataService(std::move(dataService)) {
    bool newFile;
    _data = _dataService->LoadData<ShopPersistentData>(DataPath, newFile);
}

bool ShopPersistentDataService::IsItemPurchased(const std::string& id) const {
    return std::ranges::count(_data.PurchasedItems, id) > 0;
}

// Another game of this player may have bought something meanwhile.
void ShopPersistentDataService::AddPurchasedItem(const std::string& id) {
    if (IsItemPurchased(id)) return;
    const auto lock = _dataService->Lock(DataPath);
    bool newFile;
    for (const std::string& other : _dataService->LoadData<ShopPersistentData>(DataPath, newFile).PurchasedItems)
        if (!IsItemPurchased(other)) _data.PurchasedItems.push_back(other);
    if (!IsItemPurchased(id)) _data.PurchasedItems.push_back(id);
    SaveData();
}

}  // namespace game
