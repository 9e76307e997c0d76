#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/StoredRecord.h"

namespace game {

struct ShopPersistentData {
    std::vector<std::string> PurchasedItems;  // ids of the items, each once, the oldest first

    RECORD_FIELDS(PurchasedItems)
};

// Stores what the player has bought. Items are never removed from it.
class ShopPersistentDataService {
public:
    static constexpr std::string_view DataPath = "/ShopPersistentData.json";

    explicit ShopPersistentDataService(std::unique_ptr<IPersistentDataService> dataService)
        : _data(std::move(dataService), DataPath) {}

    bool IsItemPurchased(const std::string& id) const;
    Storing AddPurchasedItem(const std::string& id);
    void DeleteSavedData() { _data.DeleteFile(); }

private:
    StoredRecord<ShopPersistentData> _data;
};

}  // namespace game
