#include "vehicles/CarController.h"

#include "player/ViewController.h"

namespace game {

MethodTable Trundor::VehicleController::Methods() {
    return Component::Methods().With({{"SetPlayerIn", &VehicleController::SetPlayerIn, Caller::Anybody}});
}

void Trundor::VehicleController::SetPlayerIn(bool inside) {
    playerInside = inside;
    if (baseCamera) baseCamera->gameObject.SetActive(inside);
}

// When the whole scene goes there is nowhere to go.
static void ThrowOut(const auto& vehicle, auto ViewController::*driven) {
    ViewController* view = ViewController::Instance();
    if (view && !view->gameObject.IsDestroying() && view->*driven == &vehicle) view->ActivateCharacter(false);
}

void Trundor::CarController::OnDestroy() { ThrowOut(*this, &ViewController::activeCarController); }
void FlyController::OnDestroy() { ThrowOut(*this, &ViewController::activeFlyContoller); }

MethodTable FlyController::Methods() {
    return Component::Methods().With({{"SetPlayerIn", &FlyController::SetPlayerIn, Caller::Anybody}});
}

}  // namespace game
