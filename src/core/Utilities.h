#pragma once

// Nothing in the game uses this class.

#include <vector>

#include "engine/Forward.h"
#include "engine/base/EnumNames.h"

namespace game {

struct Utilities {
    // Returns all members of an enumeration in the order of their numbers.
    template <class E> static const std::vector<E>& GetEnumValues() { return EnumValues<E>(); }
};

}  // namespace game
