#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/StoredRecord.h"

namespace game::Logic::Money {

enum class CurrencyType { None = 0, Coins = 1 };

// How much the player has of one currency, as it is stored.
struct ConsumableData {
    std::string Type;  // the name of the CurrencyType
    int Count = 0;

    RECORD_FIELDS(Type, Count)
};

struct ConsumablesPersistentData {
    std::vector<ConsumableData> Consumables;
    bool SyncedCoins = false;  // the coins were once set from the server's total

    RECORD_FIELDS(Consumables, SyncedCoins)
};

// The player's currencies. Reads come from memory; every change is written at once.
class CurrencyDataService {
public:
    static constexpr std::string_view DataPath = "/ConsumablesPersistentData.json";

    explicit CurrencyDataService(std::unique_ptr<IPersistentDataService> persistentDataService)
        : _savedData(std::move(persistentDataService), DataPath) {}

    int GetCurrency(CurrencyType type) const;
    void AddCurrency(CurrencyType type, int count);
    void ReduceCurrency(CurrencyType type, int count);  // not below 0
    void SaveCoinsSynced(int totalCoins);
    bool IsCoinsSynced() const { return _savedData->SyncedCoins; }
    void DeleteSavedData() { _savedData.DeleteFile(); }

    // Other games of this player neither earn nor spend while the answer lives.
    std::unique_ptr<FileLock> Lock() { return _savedData.Lock(); }
    // Takes over what they did. False while that can't be read.
    bool Refresh() { return _savedData.Refresh(); }

private:
    StoredRecord<ConsumablesPersistentData> _savedData;
};

}  // namespace game::Logic::Money
