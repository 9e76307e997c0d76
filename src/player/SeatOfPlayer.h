#pragma once

namespace game {

namespace TarnwickOnline {
class VehicleSeats;
}

// Seats the own player, on all devices when he is in a room.
struct SeatOfPlayer {
    static int Id();  // by which the seats know him
    static void Take(TarnwickOnline::VehicleSeats& seats);
    static void Leave(TarnwickOnline::VehicleSeats& seats);
};

}  // namespace game
