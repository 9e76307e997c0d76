#pragma once

#include "engine/Forward.h"

namespace game {

// What is played, as far as it changes the rules for actors. The last two are never true offline.
bool IsOnline();
bool IsTeamShooter();
bool IsKillOrDie();
// Whether this device is the room's host.
bool IsRoomHost();
// Whether this device tells the others what a thing does to them. In a room every device sees the thing, and only its
// owner's speaks for it, or the host's when nobody owns it. Offline always.
bool DecidesHits(const GameObject& thing);

}  // namespace game
