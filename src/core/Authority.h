#pragma once

#include "engine/Forward.h"

namespace game {

// Answers which device decides. In a room every device has its own copy of each thing, but only one device may say what
// becomes of it. Offline this device decides everything.

// Whether this device simulates the thing. If not, the copy here follows the device that does. Things that are not
// shared, such as wreckage, are simulated by every device for itself.
bool MovesHere(const GameObject& thing);
// Whether this device decides what happens to the thing and what the thing does to others, such as damage. Differs from
// MovesHere only for things that are not shared: for those the host alone decides.
bool DecidesFor(const GameObject& thing);
// The player on this device has walked or driven into a thing. If it belongs to the map, this device simulates it from
// now on; otherwise it would block the way like a wall.
void RunInto(const GameObject& thing);
// Whether other devices have a copy of the thing and must be told what happens to it.
bool IsShared(const GameObject& thing);
// Whether this device decides what concerns the room as a whole: the host does.
bool DecidesForRoom();
// Destroys the thing at the end of the frame; in a room on all devices, with the shell that it was spawned in. Does
// nothing if another device has to decide that.
void Remove(GameObject& thing);

}  // namespace game
