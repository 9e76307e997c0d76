#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/StoredRecord.h"

namespace game::Logic::Money {

enum class CurrencyType { None = 0, Coins = 1 };

// The stored amount of one currency.
struct ConsumableData {
    std::string Type;  // the name of the CurrencyType
    int Count = 0;

    RECORD_FIELDS(Type, Count)
};

struct ConsumablesPersistentData {
    std::vector<ConsumableData> Consumables;
    bool SyncedCoins = false;  // true once the coins that the server has for the player were added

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

    // Keeps other games of this player from earning or spending for as long as the returned lock exists.
    std::unique_ptr<FileLock> Lock() { return _savedData.Lock(); }
    // Takes over what other games have earned and spent. Returns false if the file can't be read now.
    bool Refresh() { return _savedData.Refresh(); }

private:
    StoredRecord<ConsumablesPersistentData> _savedData;
};

}  // namespace game::Logic::Money
