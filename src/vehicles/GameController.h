#pragma once

#include "core/Singleton.h"
#include "online/vehicles/VehicleSeats.h"
#include "vehicles/InitializePlayer.h"

namespace game::Trundor {

class CarController;

// Hands vehicles to the player. While he is dead its object is switched off.
class GameController : public NewestSingleton<GameController> {
public:
    Ref<InitializePlayer> Player1;
    Ref<CarController> PlayerCar1;
    TarnwickOnline::VehicleSeats::SeatType currentSeatType = TarnwickOnline::VehicleSeats::SeatType::Driver;

    // What the player steers and sees the car with; null for a weapon that stands still.
    InitializePlayer* SetCar(CarController& car, TarnwickOnline::VehicleSeats::SeatType seat);
};

}  // namespace game::Trundor
