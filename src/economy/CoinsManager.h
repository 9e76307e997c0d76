#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/CurrencyDataService.h"
#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace game {

// The player's coins, for all of the game. Whoever sells something compares `coins` with its price first.
class CoinsManager : public FirstSingleton<CoinsManager> {
public:
    static inline Static<int> coins{0};
    static inline Static<Event<>> OnCoinsChange;
    static inline Static<bool> pending{false};  // the server was asked for what he has there

    // Below 1 the amount is taken away. There are never less than 0.
    static void ChangeCoins(int amount);
    // Calls one of the two, when it is given.
    static void DecreaseCoins(int amount, const std::string& placement, const std::function<void()>& successCallback,
                              const std::function<void()>& failCallback);
    static void NullifyCoins();

    // Adds what the server has for him, once it answers.
    Routine LoadSyncedCoins();
    static void OnCoinsSynced(const std::string& value);

    void AwakeSingleton() override;
    void Update() override;

private:
    static Logic::Money::CurrencyDataService& Store();

    static inline Static<std::shared_ptr<Logic::Money::CurrencyDataService>> _currencyDataService;
    float timePending = 0;  // real seconds
};

}  // namespace game
