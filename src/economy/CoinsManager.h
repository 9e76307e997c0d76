#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/CurrencyDataService.h"
#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/data/Stored.h"

namespace game {

// What became of a purchase.
enum class Payment {
    Done,         // it is his; it costs nothing again
    TooFewCoins,  // and it isn't his
    Failed        // what he would get can't be stored
};

// The player's coins, for all of the game.
class CoinsManager : public FirstSingleton<CoinsManager> {
public:
    static inline Static<int> coins{0};  // for display; others of his games may have spent some
    static inline Static<Event<>> OnCoinsChange;
    static inline Static<bool> pending{false};  // the server was asked for what he has there

    // Below 1 the amount is taken away. There are never less than 0.
    static void ChangeCoins(int amount);
    // The way to pay. Only if the price is stored, `storeGoods` stores what he gets, or the note that gives him his
    // coins back; the price leaves last. So he never pays for nothing, whenever the game ends, and two games don't
    // spend the same coins. `storeGoods` does nothing but store: other games wait meanwhile.
    static Payment DecreaseCoins(int amount, const std::function<Storing()>& storeGoods);
    // The way to give coins that he gets only once. `claim` stores that he had them, unless he had them before; the
    // coins are stored first, but `coins` are still those that he had. Answers whether he got them.
    static bool GiveOnce(int amount, const std::function<Storing()>& claim);
    static void NullifyCoins();

    // Adds what the server has for him, once it answers.
    Routine LoadSyncedCoins();
    static void OnCoinsSynced(const std::string& value);

    void AwakeSingleton() override;
    void Update() override;

private:
    static Logic::Money::CurrencyDataService& Store();
    static void ShowStored();

    static inline Static<std::shared_ptr<Logic::Money::CurrencyDataService>> _currencyDataService;
    float timePending = 0;  // real seconds
};

}  // namespace game
