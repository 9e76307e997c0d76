#include "economy/CoinsManager.h"

#include <algorithm>
#include <charconv>
#include <limits>

#include "content/VeltroServer.h"
#include "core/JSONDataService.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/net/Web.h"

namespace game {

using Logic::Money::CurrencyDataService;
using Logic::Money::CurrencyType;

CurrencyDataService& CoinsManager::Store() {
    if (!*_currencyDataService)
        _currencyDataService = std::make_shared<CurrencyDataService>(std::make_unique<JSONDataService>());
    return **_currencyDataService;
}

void CoinsManager::AwakeSingleton() { coins = Store().GetCurrency(CurrencyType::Coins); }

void CoinsManager::ChangeCoins(int amount) {
    if (amount < 1)
        Store().ReduceCurrency(CurrencyType::Coins, -std::max(amount, -std::numeric_limits<int>::max()));
    else
        Store().AddCurrency(CurrencyType::Coins, amount);
    coins = Store().GetCurrency(CurrencyType::Coins);
    OnCoinsChange->Raise();
}

void CoinsManager::DecreaseCoins(int amount, const std::string&, const std::function<void()>& successCallback,
                                 const std::function<void()>& failCallback) {
    const bool enough = *coins >= amount;
    if (enough) ChangeCoins(-amount);
    if (const auto& callback = enough ? successCallback : failCallback) callback();
}

void CoinsManager::NullifyCoins() {
    if (*coins > 0) ChangeCoins(-*coins);
}

Routine CoinsManager::LoadSyncedCoins() {
    while (!Web().IsReachable()) co_await NextFrame();
    pending = true;
    VeltroServer::GetCoinsAmount([](const std::optional<std::string>& answer) { OnCoinsSynced(answer.value_or("")); });
}

void CoinsManager::OnCoinsSynced(const std::string& value) {
    pending = false;
    int there = 0;
    const char* end = value.data() + value.size();
    if (const auto read = std::from_chars(value.data(), end, there); read.ec != std::errc() || read.ptr != end) return;
    coins = int(std::clamp<int64_t>(int64_t(there) + *coins, 0, std::numeric_limits<int>::max()));
    Store().SaveCoinsSynced(*coins);
    OnCoinsChange->Raise();
}

// Whoever waits for the server sees what he has here after a while.
void CoinsManager::Update() {
    constexpr float longest = 5;  // seconds
    timePending = *pending ? timePending + Time().RealDelta() : 0;
    if (timePending < longest) return;
    pending = false;
    OnCoinsChange->Raise();
}

}  // namespace game
