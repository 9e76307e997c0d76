#pragma once

#include <map>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/input/Key.h"

namespace engine {

class InputDevices;

// The keys that the player has chosen for himself, in place of those that the game comes with. They count for keys as
// fingers, and for who asks here.
class OwnKeys {
public:
    // By the usual key. A usual one that stands here without any does nothing now.
    using Map = std::map<Key, std::vector<Key>>;
    static void Choose(Map keys);
    static std::vector<Key> InPlaceOf(Key usual);
    // Whether one of them is so: `Any(Key::Space, &InputDevices::Held)`.
    static bool Any(Key usual, bool (InputDevices::*is)(Key) const);

    static inline Static<Event<>> OnChosen;

private:
    static inline Static<Map> chosen;
};

}  // namespace engine
