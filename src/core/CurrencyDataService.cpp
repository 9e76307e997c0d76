#include "core/CurrencyDataService.h"

#include <algorithm>

namespace game::Logic::Money {

static std::string_view NameOf(CurrencyType type) { return type == CurrencyType::Coins ? "Coins" : "None"; }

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
    Entry(type).Count += count;
    Save();
}

void CurrencyDataService::ReduceCurrency(CurrencyType type, int count) {
    ConsumableData& entry = Entry(type);
    entry.Count = std::max(0, entry.Count - count);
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
