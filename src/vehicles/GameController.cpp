#include "vehicles/GameController.h"

#include "vehicles/CarController.h"

namespace game::Trundor {

InitializePlayer* GameController::SetCar(CarController& car, TarnwickOnline::VehicleSeats::SeatType seat) {
    currentSeatType = seat;
    PlayerCar1 = Ref<CarController>(car);
    return !car.IsWeapon && Player1 && Player1->Initialize(car) ? Player1.Get() : nullptr;
}

}  // namespace game::Trundor
