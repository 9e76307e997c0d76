#include "vehicles/control/TrailerButton.h"

#include "vehicles/GameController.h"
#include "vehicles/kit/Car.h"
#include "vehicles/kit/Trailer.h"

namespace game::Trundor {

void TrailerButton::Update() {
    const GameController* vehicles = GameController::Instance();
    const Car* car = vehicles ? vehicles->PlayerCar1.Get() : nullptr;
    button->SetActive(car && (car->ConnectedTrailer || (car->CanConnectTrailer && car->NearestTrailer)));
}

}  // namespace game::Trundor
