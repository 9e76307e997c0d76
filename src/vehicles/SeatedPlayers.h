#pragma once

#include "vehicles/VehicleSeats.h"

namespace game {

class NetPlayer;
struct Hit;

// Returns the target of monsters that hunt this player of the room: his vehicle while he sits in one, otherwise his
// body.
Transform& TargetTransformOf(NetPlayer& player);

// Throws out and kills all players in a vehicle that has exploded in a room. Call it on one device only.
void KillSeated(Component& vehicle, const TarnwickOnline::VehicleSeats& seats);
// The same, with `burst` naming the player who has killed them.
void KillSeated(const TarnwickOnline::VehicleSeats& seats, Hit burst);

}  // namespace game
