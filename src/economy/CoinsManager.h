#pragma once

#include <memory>

#include "core/CurrencyDataService.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// The player's coins.
class CoinsManager : public Component {
public:
    static CoinsManager* Instance() { return instance->Get(); }
    static inline Static<int> coins{0};
    static inline Static<Event<int>> OnCoinsChanged;

    // Below 1 the amount is taken away.
    void ChangeCoins(int amount);

    void Wake() override;

private:
    static inline Static<Ref<CoinsManager>> instance;
    std::shared_ptr<Logic::Money::CurrencyDataService> currency;
};

}  // namespace game
