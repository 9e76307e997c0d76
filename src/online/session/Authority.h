#pragma once

#include "engine/Forward.h"

namespace game {

// Which device decides. In a room every device has a copy of each thing, and only one of them may say what becomes of
// it and what it does to others; offline this one always may.

// What happens to this thing, and what it does: the device that controls it, or the host's when nobody does.
bool DecidesFor(const GameObject& thing);
// Whether others have a copy of it: then what happens to it must be told to them.
bool IsShared(const GameObject& thing);
// What concerns the room as a whole: the host's.
bool DecidesForRoom();
// Takes a thing away at the end of the frame. In a room it goes on all devices, together with the shell that it was
// spawned in, if this one may decide that.
void Remove(GameObject& thing);

}  // namespace game
