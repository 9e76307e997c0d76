#pragma once

#include <functional>
#include <string>

#include "engine/base/Event.h"
#include "engine/data/Stored.h"

namespace game {

// A named counter: money of an arena, snowballs. It may be kept among the preferences, and then goes on where it stood.
// Amounts of 0 and below change nothing.
class Consumable {
public:
    explicit Consumable(std::string name, bool usePlayerPrefs = true);

    float Count = 0;
    bool savesAtOnce = true;  // otherwise with the other preferences, every few seconds
    Event<> Changed;

    void Add(float value);
    void Set(float value);
    void Spend(float value);  // down to 0; who may not go into debt asks for the count first
    // Buys something: if there is enough, `storeGoods` stores it, and the price leaves last. Raises no event.
    Storing Pay(float price, const std::function<Storing()>& storeGoods);
    void Update() { Changed(); }
    bool HasSavedValue() const;

private:
    std::string Key() const { return "Consumable_" + _name; }
    void CountBy(float more);

    std::string _name;
    bool _usePlayerPrefs;
};

}  // namespace game
