#pragma once

#include <optional>

#include "catalogue/SavedObjects.h"
#include "engine/base/Component.h"

namespace game {

// On a thing that was glued onto a vehicle, and is a part of it since.
class GluedPart : public Component {
public:
    // Is saved with the vehicle, and relative to it. Empty if the thing is of a kind that is not saved.
    std::optional<AbstractSavedObject> record;

    void TakeOff();       // in a room for all players
    void LeaveVehicle();  // removes the part on this device only
};

}  // namespace game
