#pragma once

#include "engine/Forward.h"

namespace game {

// Which device decides. In a room every device has a copy of each thing, and only one of them may say what becomes of
// it and what it does to others; offline this one always may.

// Whether this device moves the thing, or follows another one: that which controls it. What the room does not share,
// such as wreckage, each device moves for itself.
bool MovesHere(const GameObject& thing);
// Whether this device says what happens to the thing, and what it does to others: the one that controls it. For what
// the room does not share it is the host's, though each device moves its own.
bool DecidesFor(const GameObject& thing);
// The player of this device walks or drives into a thing. If it belongs to the map, he moves it from now on: else it
// would be a wall for all but one.
void RunInto(const GameObject& thing);
// Whether others have a copy of it: then what happens to it must be told to them.
bool IsShared(const GameObject& thing);
// What concerns the room as a whole: the host's.
bool DecidesForRoom();
// Takes a thing away at the end of the frame. In a room it goes on all devices, together with the shell that it was
// spawned in, if this one may decide that.
void Remove(GameObject& thing);

}  // namespace game
