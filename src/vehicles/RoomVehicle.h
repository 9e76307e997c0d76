#pragma once

#include "online/session/Authority.h"
#include "vehicles/kit/Wheel.h"

namespace game::Trundor {

// A vehicle of the kit as the game has it: in a room only one device moves it, and what it looks and sounds like runs
// everywhere.
template <class Kind> class RoomVehicle : public Kind {
public:
    bool IsSimulatedHere() const override { return DecidesFor(this->gameObject); }
    bool VehicleIsVisible() override { return true; }
    bool Skids(const Wheel& wheel) const override {
        return this->CurrentSpeed > 2 && wheel.IsGrounded() && wheel.SlipNormalized > 0.15f;
    }
};

}  // namespace game::Trundor
