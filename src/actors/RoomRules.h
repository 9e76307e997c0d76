#pragma once

namespace game {

// What is played, as far as it changes the rules for actors. The last two are never true offline.
bool IsOnline();
bool IsTeamShooter();
bool IsKillOrDie();
// Whether this device is the room's host.
bool IsRoomHost();

}  // namespace game
