#pragma once

namespace game {

namespace TarnwickOnline {
class VehicleSeats;
}

// Seats the player of this device in a vehicle; in a room, on all devices.
struct SeatOfPlayer {
    static int Id();  // the number by which the seats know the player
    static void Take(TarnwickOnline::VehicleSeats& seats);
    static void Leave(TarnwickOnline::VehicleSeats& seats);
};

}  // namespace game
