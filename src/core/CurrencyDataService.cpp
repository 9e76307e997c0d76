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

// Another game of this player may have earned or spent something meanwhile: only the difference counts.
void CurrencyDataService::Change(const auto& change) {
    const auto lock = _persistentDataService->Lock(DataPath);
    bool newFile;
    auto stored = _persistentDataService->LoadData<ConsumablesPersistentData>(DataPath, newFile);
    if (!newFile && isStored) _savedData = std::move(stored);
    change();
    isStored = _persistentDataService->SaveData(DataPath, _savedData);
}

void CurrencyDataService::AddCurrency(CurrencyType type, int count) {
    Change([&] {
        ConsumableData& entry = Entry(type);
        entry.Count = Sum(entry.Count, count);
    });
}

void CurrencyDataService::ReduceCurrency(CurrencyType type, int count) {
    Change([&] {
        ConsumableData& entry = Entry(type);
        entry.Count = std::max(0, Sum(entry.Count, -int64_t(count)));
    });
}

void CurrencyDataService::SaveCoinsSynced(int totalCoins) {
    Change([&] {
        _savedData.SyncedCoins = true;
        Entry(CurrencyType::Coins).Count = totalCoins;
    });
}

void CurrencyDataService::DeleteSavedData() { _persistentDataService->DeleteSavedData(DataPath); }

}  // namespace game::Logic::Money
