#include "modes/roleplay/UnansweredPrice.h"

#include "economy/CoinsManager.h"
#include "engine/data/Preferences.h"

namespace game {

Storing UnansweredPrice::Note(int coins) const {
    return Preferences().Change([this, coins] {
        Preferences().SetInt(key, coins);
        return true;
    });
}

void UnansweredPrice::Forget() const { Preferences().Delete(key); }

void UnansweredPrice::GiveBack() const {
    const int coins = Preferences().GetInt(key);
    if (coins <= 0) return;
    CoinsManager::GiveOnce(coins, [this, coins] {
        return Preferences().Change([this, coins] {
            const bool isOpen = Preferences().GetInt(key) == coins;
            Preferences().Delete(key);
            return isOpen;
        });
    });
}

}  // namespace game
