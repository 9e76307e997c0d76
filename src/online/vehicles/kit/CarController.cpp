#include "online/vehicles/kit/CarController.h"

namespace game::TrundorCOnline {

void CarController::Wake() {
    Trundor::Car::Wake();
    SetActivePlayerModel(false);
}

void CarController::SetActivePlayerModel(bool on) {
    if (playerModel) playerModel->SetActive(on);
}

}  // namespace game::TrundorCOnline
