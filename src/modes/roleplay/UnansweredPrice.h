#pragma once

#include "engine/data/Stored.h"

namespace game {

// Remembers the price of something that belongs to the player only after a service has confirmed it. It is written to
// the preferences before the coins are taken. If the game ends before the service answers, the next run gives the coins
// back.
class UnansweredPrice {
public:
    explicit constexpr UnansweredPrice(const char* key) : key(key) {}

    Storing Note(int coins) const;
    void Forget() const;    // call it when the purchase is confirmed
    void GiveBack() const;  // returns the coins once, even if several games run; does nothing if no price is remembered

private:
    const char* key;
};

}  // namespace game
