#pragma once

#include "vehicles/kit/Wheel.h"

namespace game::Trundor {

// Adapts a vehicle of the kit to rooms: only the device that controls it simulates it. Its looks and sounds run on all.
template <class Kind> class NetworkedVehicle : public Kind {
public:
    bool IsSimulatedHere() const override;
    bool VehicleIsVisible() override { return true; }
    bool Skids(const Wheel& wheel) const override {
        return this->CurrentSpeed > 2 && wheel.IsGrounded() && wheel.SlipNormalized > 0.15f;
    }
};

}  // namespace game::Trundor
