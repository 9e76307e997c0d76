#include "economy/Consumable.h"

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
    if (value > 0) Set(Count + value);
}

void Consumable::Set(float value) {
    if (!(value > 0)) return;
    Count = value;
    Changed();
    SaveConsumable();
}

void Consumable::Spend(float value) {
    if (!(value > 0)) return;
    Count -= value;
    if (Count < 0) {
        LoggerHelper::LogWarning(Format("Not enough currency. Current count: {0}", Count));
        Count = 0;
    }
    Changed();
    SaveConsumable();
}

void Consumable::SaveConsumable() {
    if (!_usePlayerPrefs) return;
    Preferences().SetFloat(Key(), Count);
    if (savesAtOnce) Preferences().Save();
}

}  // namespace game
