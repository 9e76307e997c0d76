#include "economy/CoinsManager.h"

#include "core/JSONDataService.h"

namespace game {

using Logic::Money::CurrencyType;

void CoinsManager::AwakeSingleton() {
    currency = std::make_shared<Logic::Money::CurrencyDataService>(std::make_unique<JSONDataService>());
    coins = currency->GetCurrency(CurrencyType::Coins);
}

void CoinsManager::ChangeCoins(int amount) {
    if (amount < 1)
        currency->ReduceCurrency(CurrencyType::Coins, -amount);
    else
        currency->AddCurrency(CurrencyType::Coins, amount);
    coins = currency->GetCurrency(CurrencyType::Coins);
    OnCoinsChanged->Raise(*coins);
}

}  // namespace game
