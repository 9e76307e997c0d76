#include "vehicles/CarController.h"

namespace game {

MethodTable Trundor::VehicleController::Methods() {
    return Component::Methods().With({{"SetPlayerIn", &VehicleController::SetPlayerIn, Caller::Anybody}});
}

void Trundor::VehicleController::SetPlayerIn(bool inside) {
    playerInside = inside;
    if (baseCamera) baseCamera->gameObject.SetActive(inside);
}

MethodTable FlyController::Methods() {
    return Component::Methods().With({{"SetPlayerIn", &FlyController::SetPlayerIn, Caller::Anybody}});
}

}  // namespace game
