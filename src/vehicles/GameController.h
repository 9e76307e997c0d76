#pragma once

#include "engine/base/Static.h"
#include "online/vehicles/VehicleSeats.h"
#include "vehicles/InitializePlayer.h"

namespace game::Trundor {

class CarController;

// Hands vehicles to the player. While he is dead its object is switched off.
class GameController : public Component {
public:
    static GameController* Instance() { return instance->Get(); }  // also an inactive one

    Ref<InitializePlayer> Player1;
    Ref<CarController> PlayerCar1;
    TarnwickOnline::VehicleSeats::SeatType currentSeatType = TarnwickOnline::VehicleSeats::SeatType::Driver;

    // What the player steers and sees the car with; null for a weapon that stands still.
    InitializePlayer* SetCar(CarController& car, TarnwickOnline::VehicleSeats::SeatType seat);

    void Wake() override { instance = Ref<GameController>(this); }

private:
    static inline Static<Ref<GameController>> instance;
};

}  // namespace game::Trundor
