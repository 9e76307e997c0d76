#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// Gets the player out of the vehicle, or off the actor that the player rides.
class VehicleExitButton : public Component {
public:
    static inline Static<Event<>> OnExitedCar;  // raised after each tap, even if the player could not leave

    void ExitCar();
};

}  // namespace game
