#include "vehicles/control/PlayerController.h"

#include "player/ViewController.h"

namespace game::Trundor {

bool PlayerController::Initialize(VehicleController* vehicle) {
    if (!InitializePlayer::Initialize(vehicle)) {
        Destroy(gameObject);
        return false;
    }
    for (const Ref<InitializePlayer>& part : InitializeObjects)
        if (part) part->Initialize(vehicle);
    return true;
}

void PlayerController::OnEnable() {
    ViewController::OnOutFromCar->Add(*this, &PlayerController::OnOutFromCar);
    ViewController::OnEnterVehicle->Add(*this, &PlayerController::OnEnterVehicle);
    if (ViewController* view = ViewController::Instance()) view->mainCamera = baseCamera;
}

void PlayerController::OnDisable() {
    ViewController::OnOutFromCar->RemoveAll(*this);
    ViewController::OnEnterVehicle->RemoveAll(*this);
}

void PlayerController::OnOutFromCar(bool out) {
    if (out) Destroy(gameObject);
}

void PlayerController::OnEnterVehicle() {
    if (transform.ChildCount()) transform.Child(0).gameObject.SetActive(true);
}

}  // namespace game::Trundor
