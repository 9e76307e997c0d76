#pragma once

#include "online/vehicles/VehicleSeats.h"

namespace game {

// A vehicle has burst in a room: whoever sits in it is thrown out and dies. Only one device may say so.
void KillSeated(Component& vehicle, const TarnwickOnline::VehicleSeats& seats);

}  // namespace game
