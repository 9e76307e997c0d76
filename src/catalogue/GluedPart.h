#pragma once

#include "engine/base/Component.h"

namespace game {

// On a thing that was glued onto a vehicle, and is a part of it since.
class GluedPart : public Component {
public:
    void TakeOff();       // in a room for all players
    void LeaveVehicle();  // removes the part on this device only, also from what is saved of the vehicle
};

}  // namespace game
