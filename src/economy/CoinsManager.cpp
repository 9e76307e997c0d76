/*
 * Keeps the player's coins in a store that other running games may change too, with a copy in
 * `coins` for display. Purchases and gifts lock the store, refresh it and change it; afterwards
 * ShowStored copies the total and raises OnCoinsChange if it differs. Once the web is reachable,
 * the server is asked for its coins, which OnCoinsSynced adds to the stored ones.
 */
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
    // The limit is needed because the smallest int can't be negated without overflow.
    if (amount < 1)
        Store().ReduceCurrency(CurrencyType::Coins, -std::max(amount, -std::numeric_limits<int>::max()));
    else
        Store().AddCurrency(CurrencyType::Coins, amount);
    coins = Store().GetCurrency(CurrencyType::Coins);
    OnCoinsChange->Raise();
}

Payment CoinsManager::DecreaseCoins(int amount, const std::function<Storing()>& storeGoods) {
    Storing goods = Storing::Failed;
    bool enough = false;
    {
        const auto lock = Store().Lock();
        // A price above 0 needs a fresh total; free goods go ahead even if the refresh fails.
        if (!Store().Refresh() && amount > 0) return Payment::Failed;
        enough = Store().GetCurrency(CurrencyType::Coins) >= amount;
        if (enough) goods = storeGoods();
        if (goods == Storing::Done && amount > 0) Store().ReduceCurrency(CurrencyType::Coins, amount);
    }
    ShowStored();
    if (!enough) return Payment::TooFewCoins;
    // Goods that are neither Done nor Failed cost nothing, yet the purchase counts as done.
    return goods == Storing::Failed ? Payment::Failed : Payment::Done;
}

bool CoinsManager::GiveOnce(int amount, const std::function<Storing()>& claim) {
    Storing claimed = Storing::Failed;
    {
        const auto lock = Store().Lock();
        if (!Store().Refresh()) return false;
        // Set before the gift, so that ShowStored notices the difference and raises the event.
        coins = Store().GetCurrency(CurrencyType::Coins);
        Store().AddCurrency(CurrencyType::Coins, amount);
        claimed = claim();
        // Unless the claim was newly stored, the coins are taken back while the lock is still
        // held.
        if (claimed != Storing::Done) Store().ReduceCurrency(CurrencyType::Coins, amount);
    }
    ShowStored();
    return claimed == Storing::Done;
}

void CoinsManager::ShowStored() {
    const int before = std::exchange(*coins, Store().GetCurrency(CurrencyType::Coins));
    if (*coins != before) OnCoinsChange->Raise();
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
    // The whole text has to be a number that fits an int; otherwise, as with "12a", the coins stay
    // as they are.
    if (const auto read = std::from_chars(value.data(), end, there); read.ec != std::errc() || read.ptr != end) return;
    {
        const auto lock = Store().Lock();
        Store().Refresh();
        const int64_t here = Store().GetCurrency(CurrencyType::Coins);
        // Added in 64 bits, so the sum can't overflow before it is limited: 2147483000 and 1000
        // give 2147483647.
        coins = int(std::clamp<int64_t>(there + here, 0, std::numeric_limits<int>::max()));
        Store().SaveCoinsSynced(*coins);
    }
    OnCoinsChange->Raise();
}

// Shows the coins of this device if the server doesn't answer in time. Also shows coins that couldn't be read at first.
void CoinsManager::Update() {
    ShowStored();
    constexpr float longest = 5;  // seconds
    timePending = *pending ? timePending + Time().RealDelta() : 0;
    if (timePending < longest) return;
    // This only ends the waiting; an answer that comes later is still added.
    pending = false;
    OnCoinsChange->Raise();
}

}  // namespace game
