#include "vehicles/BikeController.h"

#include <cmath>

#include "engine/math/MathHelpers.h"

namespace game::Trundor {

void BikeController::Wake() {
    CarController::Wake();
    WakeForks(*this);
}

void BikeController::PhysicsStep() {
    if (!RB) return;
    CarController::PhysicsStep();
    if (!IsSimulatedHere()) return;
    SetDrag();
    Balance(*this);
}

void BikeController::SetDrag() {
    const bool rolls = std::abs(CurrentAcceleration) < 0.01f && std::abs(CurrentBrake) < 0.01f && VehicleIsGrounded() &&
                       CurrentSpeed < 50;
    RB->SetDrag(!playerIn ? 1 : rolls ? Math::Lerp(1.5f, 0.05f, CurrentSpeed / 50) : 0.05f);
}

void BikeController::LateUpdate() { ShowForks(*this); }

void BikeController::ResetVehicle() {
    CarController::ResetVehicle();
    BlockControl = false;
}

}  // namespace game::Trundor
