#pragma once

#include "vehicles/CarController.h"
#include "vehicles/kit/TwoWheeler.h"

namespace game::Trundor {

// A motorbike: a car with two wheels that leans. It slows down by itself without a rider, or while he touches no pedal.
class BikeController : public CarController, public TwoWheeler {
public:
    void ResetVehicle() override;

    void Wake() override;
    void PhysicsStep() override;
    void LateUpdate() override;

private:
    void SetDrag();
};

}  // namespace game::Trundor
