#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

// Switches a sound on one second after the player has appeared.
class DealySoundActivation : public Component {
public:
    void Start() override { StartRoutine(Wait()); }

private:
    Routine Wait();
};

}  // namespace game
