#include "online/vehicles/kit/BikeController.h"

namespace game::TrundorCOnline {

void BikeController::Wake() {
    CarController::Wake();
    WakeForks(*this);
}

void BikeController::PhysicsStep() {
    if (!RB) return;
    CarController::PhysicsStep();
    Balance(*this);
}

void BikeController::LateUpdate() {
    if (VehicleIsVisible()) ShowForks(*this);
}

void BikeController::ResetVehicle() {
    CarController::ResetVehicle();
    BlockControl = false;
}

}  // namespace game::TrundorCOnline
