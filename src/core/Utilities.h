#pragma once

// Nothing in the game calls them.

#include <vector>

#include "engine/Forward.h"
#include "engine/base/EnumNames.h"

namespace game {

struct Utilities {
    // All members of an enumeration in the order of their numbers.
    template <class E> static const std::vector<E>& GetEnumValues() { return EnumValues<E>(); }
};

}  // namespace game
