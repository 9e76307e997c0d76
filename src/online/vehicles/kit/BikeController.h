#pragma once

#include "online/vehicles/kit/CarController.h"
#include "vehicles/kit/TwoWheeler.h"

namespace game::TrundorCOnline {

class BikeController : public CarController, public Trundor::TwoWheeler {
public:
    void ResetVehicle() override;

    void Wake() override;
    void PhysicsStep() override;
    void LateUpdate() override;
};

}  // namespace game::TrundorCOnline
