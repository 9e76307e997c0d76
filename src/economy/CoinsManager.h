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

// The result of a purchase.
enum class Payment {
    Done,         // the player owns it; also if he owned it before, which costs nothing
    TooFewCoins,  // the player can't pay, so he doesn't get it
    Failed        // the goods can't be stored, so he doesn't pay
};

// The player's coins, which are the same in all modes of the game.
class CoinsManager : public FirstSingleton<CoinsManager> {
public:
    static inline Static<int> coins{0};  // for display; another running game of this player may have spent some
    static inline Static<Event<>> OnCoinsChange;
    static inline Static<bool> pending{false};  // the server was asked for the coins that the player has there

    // Adds coins; an amount below 1 takes coins away. The total never falls below 0.
    static void ChangeCoins(int amount);
    // Pays for something. If the player has enough coins, `storeGoods` stores what he gets, or a note that gives him
    // his coins back later; the price is taken last. So he never pays for nothing, even if the game ends in between,
    // and two games can't spend the same coins. `storeGoods` should do nothing else, since other games have to wait for
    // it.
    static Payment DecreaseCoins(int amount, const std::function<Storing()>& storeGoods);
    // Gives coins that the player may get only once. `claim` stores that he got them, unless he had them before. The
    // coins are stored before `claim` runs, but `coins` still has the old number then. Returns whether he got them.
    static bool GiveOnce(int amount, const std::function<Storing()>& claim);
    static void NullifyCoins();

    // Adds the coins that the server has for this player, once it answers.
    Routine LoadSyncedCoins();
    static void OnCoinsSynced(const std::string& value);

    void AwakeSingleton() override;
    void Update() override;

private:
    static Logic::Money::CurrencyDataService& Store();
    static void ShowStored();

    static inline Static<std::shared_ptr<Logic::Money::CurrencyDataService>> _currencyDataService;
    float timePending = 0;  // real seconds since the server was asked
};

}  // namespace game
