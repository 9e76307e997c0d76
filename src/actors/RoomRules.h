#pragma once

namespace game {

bool IsOnline();
// Whether this device is the room's host.
bool IsRoomHost();

}  // namespace game
