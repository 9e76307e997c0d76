#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/IPersistentDataService.h"

namespace game {

struct ShopPersistentData {
    std::vector<std::string> PurchasedItems;  // their ids, each once, the oldest first

    RECORD_FIELDS(PurchasedItems)
};

// What the player has bought. Nothing is ever taken from him again.
class ShopPersistentDataService {
public:
    static constexpr std::string_view DataPath = "/ShopPersistentData.json";

    explicit ShopPersistentDataService(std::unique_ptr<IPersistentDataService> dataService);

    bool IsItemPurchased(const std::string& id) const;
    void AddPurchasedItem(const std::string& id);
    void SaveData() { _dataService->SaveData(DataPath, _data); }
    void DeleteSavedData() { _dataService->DeleteSavedData(DataPath); }

private:
    std::unique_ptr<IPersistentDataService> _dataService;
    ShopPersistentData _data;
};

}  // namespace game
