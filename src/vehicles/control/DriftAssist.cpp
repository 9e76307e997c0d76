#include "vehicles/control/DriftAssist.h"

#include <cmath>

#include "vehicles/CarController.h"
#include "vehicles/GameController.h"

namespace game::Trundor {

Car* DriftAssist::SteeredCar() const {
    if (TargetCar) return TargetCar.Get();
    const GameController* vehicles = GameController::Instance();
    return vehicles ? vehicles->PlayerCar1.Get() : nullptr;
}

float DriftAssist::Angle() const {
    const Car* car = SteeredCar();
    return car && car->CurrentSpeed > 1 && std::abs(car->VelocityAngle) < 90 ? car->VelocityAngle : 0;
}

}  // namespace game::Trundor
