#pragma once

#include <functional>
#include <string>

#include "engine/base/Event.h"
#include "engine/data/Stored.h"

namespace game {

// A named counter, such as the money of an arena, or snowballs. With `usePlayerPrefs` its count is kept in the
// preferences and continues in the next run. Amounts of 0 and below change nothing.
class Consumable {
public:
    explicit Consumable(std::string name, bool usePlayerPrefs = true);

    float Count = 0;
    bool savesAtOnce = true;  // false: it is saved with the other preferences every few seconds
    Event<> Changed;

    void Add(float value);
    void Set(float value);
    void Spend(float value);  // the count stops at 0; callers that must not overspend check it first
    // Buys something: if the count is high enough, `storeGoods` stores the goods, and then the price is taken. Doesn't
    // raise Changed.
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
