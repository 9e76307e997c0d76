/*
 * Keeps the amounts as a list of named entries inside one stored record. Reads search the list and
 * leave it as it is, while every change runs inside the record's Change, where Entry finds the
 * currency or appends it with 0.
 */
#include "core/CurrencyDataService.h"

#include <algorithm>
#include <limits>

namespace game::Logic::Money {

static std::string_view NameOf(CurrencyType type) { return type == CurrencyType::Coins ? "Coins" : "None"; }

// Adds to an amount. The sum stops at the largest int instead of overflowing.
static int Sum(int count, int64_t more) {
    // `more` is 64 bits wide, so two ints are added without wrapping before the clamp.
    return int(std::clamp<int64_t>(count + more, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

static ConsumableData& Entry(ConsumablesPersistentData& data, CurrencyType type) {
    for (auto& entry : data.Consumables)
        if (entry.Type == NameOf(type)) return entry;
    // The reference holds only until the list grows again.
    return data.Consumables.emplace_back(ConsumableData{std::string(NameOf(type)), 0});
}

int CurrencyDataService::GetCurrency(CurrencyType type) const {
    for (auto& entry : _savedData->Consumables)
        if (entry.Type == NameOf(type)) return entry.Count;
    return 0;
}

void CurrencyDataService::AddCurrency(CurrencyType type, int count) {
    _savedData.Change([=](ConsumablesPersistentData& data) {
        ConsumableData& entry = Entry(data, type);
        entry.Count = Sum(entry.Count, count);
    });
}

void CurrencyDataService::ReduceCurrency(CurrencyType type, int count) {
    _savedData.Change([=](ConsumablesPersistentData& data) {
        ConsumableData& entry = Entry(data, type);
        // Widening before the minus sign keeps the smallest int negatable. Taking 8 from 5 gives
        // -3, stored as 0.
        entry.Count = std::max(0, Sum(entry.Count, -int64_t(count)));
    });
}

void CurrencyDataService::SaveCoinsSynced(int totalCoins) {
    _savedData.Change([=](ConsumablesPersistentData& data) {
        data.SyncedCoins = true;
        Entry(data, CurrencyType::Coins).Count = totalCoins;
    });
}

}  // namespace game::Logic::Money
