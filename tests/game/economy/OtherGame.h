#pragma once

#include "core/CurrencyDataService.h"
#include "core/JSONDataService.h"

namespace game {

// Another game of this player, on the same data folder, spends all his coins. This one doesn't know it yet.
inline void SpendCoinsElsewhere() {
    Logic::Money::CurrencyDataService other(std::make_unique<JSONDataService>());
    other.ReduceCurrency(Logic::Money::CurrencyType::Coins, other.GetCurrency(Logic::Money::CurrencyType::Coins));
}

}  // namespace game
