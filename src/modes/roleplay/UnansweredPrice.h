#pragma once

#include "engine/data/Stored.h"

namespace game {

// The price of something that is the player's only once a service has answered, as a note among his preferences. It is
// stored before the coins leave: should the game end meanwhile, the next one gives them back.
class UnansweredPrice {
public:
    explicit constexpr UnansweredPrice(const char* key) : key(key) {}

    Storing Note(int coins) const;
    void Forget() const;    // it is his
    void GiveBack() const;  // once, whichever game does it; nothing without a note

private:
    const char* key;
};

}  // namespace game
