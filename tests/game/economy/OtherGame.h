#pragma once

#include "core/CurrencyDataService.h"
#include "core/JSONDataService.h"

namespace game {

// Spends all coins in another game of this player on the same data folder. This game doesn't know of it yet.
inline void SpendCoinsElsewhere() {
    Logic::Money::CurrencyDataService other(std::make_unique<JSONDataService>());
    other.ReduceCurrency(Logic::Money::CurrencyType::Coins, other.GetCurrency(Logic::Money::CurrencyType::Coins));
}

}  // namespace game
