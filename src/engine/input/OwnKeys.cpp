#include "engine/input/OwnKeys.h"

#include <algorithm>

#include "engine/input/Input.h"

namespace engine {

void OwnKeys::Choose(Map keys) {
    chosen = std::move(keys);
    OnChosen->Raise();
}

std::vector<Key> OwnKeys::InPlaceOf(Key usual) {
    const auto own = chosen->find(usual);
    return own == chosen->end() ? std::vector{usual} : own->second;
}

bool OwnKeys::Any(Key usual, bool (InputDevices::*is)(Key) const) {
    return std::ranges::any_of(InPlaceOf(usual), [is](Key own) { return (Input().*is)(own); });
}

}  // namespace engine
