#include "core/CurrencyDataService.h"

#include <algorithm>
#include <limits>

namespace game::Logic::Money {

static std::string_view NameOf(CurrencyType type) { return type == CurrencyType::Coins ? "Coins" : "None"; }

// Whoever is rich beyond counting stays so.
static int Sum(int count, int64_t more) {
    return int(std::clamp<int64_t>(count + more, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

CurrencyDataService::CurrencyDataService(std::unique_ptr<IPersistentDataService> persistentDataService)
    : _persistentDataService(std::move(persistentDataService)) {
    bool newFile;
    _savedData = _persistentDataService->LoadData<ConsumablesPersistentData>(DataPath, newFile);
}

int CurrencyDataService::GetCurrency(CurrencyType type) const {
    for (auto& entry : _savedData.Consumables)
        if (entry.Type == NameOf(type)) return entry.Count;
    return 0;
}

ConsumableData& CurrencyDataService::Entry(CurrencyType type) {
    for (auto& entry : _savedData.Consumables)
        if (entry.Type == NameOf(type)) return entry;
    return _savedData.Consumables.emplace_back(ConsumableData{std::string(NameOf(type)), 0});
}

void CurrencyDataService::AddCurrency(CurrencyType type, int count) {
    ConsumableData& entry = Entry(type);
    entry.Count = Sum(entry.Count, count);
    Save();
}

void CurrencyDataService::ReduceCurrency(CurrencyType type, int count) {
    ConsumableData& entry = Entry(type);
    entry.Count = std::max(0, Sum(entry.Count, -int64_t(count)));
    Save();
}

void CurrencyDataService::SaveCoinsSynced(int totalCoins) {
    _savedData.SyncedCoins = true;
    Entry(CurrencyType::Coins).Count = totalCoins;
    Save();
}

void CurrencyDataService::DeleteSavedData() { _persistentDataService->DeleteSavedData(DataPath); }

void CurrencyDataService::Save() { _persistentDataService->SaveData(DataPath, _savedData); }

}  // namespace game::Logic::Money
