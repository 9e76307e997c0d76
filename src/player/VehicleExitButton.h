#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// Gets the player out of his vehicle, or off the actor that he rides.
class VehicleExitButton : public Component {
public:
    static inline Static<Event<>> OnExitedCar;  // after each tap, also when he could not leave

    void ExitCar();
};

}  // namespace game
