#pragma once

#include "vehicles/VehicleSeats.h"

namespace game {

class NetPlayer;
struct Hit;

// Where a player of the room is hunted: who sits in a vehicle as that.
Transform& QuarryOf(NetPlayer& player);

// A vehicle has burst in a room: whoever sits in it is thrown out and dies. Only one device may say so.
void KillSeated(Component& vehicle, const TarnwickOnline::VehicleSeats& seats);
// The same, and whoever struck has killed them.
void KillSeated(const TarnwickOnline::VehicleSeats& seats, const Hit& burst);

}  // namespace game
