#pragma once

#include <memory>

#include "core/CurrencyDataService.h"
#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// The player's coins.
class CoinsManager : public FirstSingleton<CoinsManager> {
public:
    static inline Static<int> coins{0};
    static inline Static<Event<int>> OnCoinsChanged;

    // Below 1 the amount is taken away.
    void ChangeCoins(int amount);

    void AwakeSingleton() override;

private:
    std::shared_ptr<Logic::Money::CurrencyDataService> currency;
};

}  // namespace game
