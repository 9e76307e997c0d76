#pragma once

#include <map>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/input/Key.h"

namespace engine {

class InputDevices;

// The keys that the player has chosen to replace usual ones. KeyFingers uses them; other code that reads keys has to
// ask here.
class OwnKeys {
public:
    // From a usual key to those that replace it. If the list is empty, the usual key has no effect.
    using Map = std::map<Key, std::vector<Key>>;
    static void Choose(Map keys);
    static std::vector<Key> InPlaceOf(Key usual);
    // Returns whether the test is true for any key that replaces `usual`: `Any(Key::Space, &InputDevices::Held)`.
    static bool Any(Key usual, bool (InputDevices::*is)(Key) const);

    static inline Static<Event<>> OnChosen;  // also raised when another keyboard layout comes into force

private:
    static inline Static<Map> chosen;
};

}  // namespace engine
