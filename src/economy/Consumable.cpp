/*
 * Counts a named amount and, if wanted, keeps it in the preferences. Add and Spend go through
 * CountBy, which changes the stored number by a difference and reads it back, while Set overwrites
 * it. Pay works on the stored number directly.
 */
#include "economy/Consumable.h"

#include <algorithm>

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/data/Preferences.h"

namespace game {

Consumable::Consumable(std::string name, bool usePlayerPrefs)
    : _name(std::move(name)), _usePlayerPrefs(usePlayerPrefs) {
    if (_usePlayerPrefs) Count = Preferences().GetFloat(Key(), 0);
}

bool Consumable::HasSavedValue() const { return _usePlayerPrefs && Preferences().Has(Key()); }

void Consumable::Add(float value) {
    // Written as a negation so that NaN is turned away too.
    if (!(value > 0)) return;
    CountBy(value);
    Changed();
}

void Consumable::Set(float value) {
    if (!(value > 0)) return;
    Count = value;
    if (_usePlayerPrefs) Preferences().SetFloat(Key(), Count);
    if (_usePlayerPrefs && savesAtOnce) Preferences().Save();
    Changed();
}

void Consumable::Spend(float value) {
    if (!(value > 0)) return;
    if (Count < value) LoggerHelper::LogWarning(Format("Not enough currency. Current count: {0}", Count - value));
    CountBy(-std::min(value, Count));
    Changed();
}

// Changes the stored count by `more` instead of overwriting it, since another running game of this player may change
// it, too.
void Consumable::CountBy(float more) {
    Count += more;
    if (!_usePlayerPrefs) return;
    Preferences().Add(Key(), more);
    if (savesAtOnce) Preferences().Save();
    Count = Preferences().GetFloat(Key());
    if (Count >= 0) return;
    // Another game may have spent some: with 3 here but 1 stored, spending 3 leaves -2, so 2 are
    // added back.
    Preferences().Add(Key(), -Count);
    Count = 0;
}

Storing Consumable::Pay(float price, const std::function<Storing()>& storeGoods) {
    Storing goods = Storing::Failed;
    Preferences().Change([&] {
        // Reads the stored count, since `Count` may be out of date. If it is too low, the goods
        // stay Failed and storeGoods isn't called.
        const float stored = Preferences().GetFloat(Key());
        if (stored < price) return false;
        goods = storeGoods();
        if (goods == Storing::Done) Preferences().SetFloat(Key(), stored - price);
        return goods == Storing::Done;
    });
    Count = Preferences().GetFloat(Key());
    return goods;
}

}  // namespace game
