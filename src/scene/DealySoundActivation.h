#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

// Lets a sound begin once the player is there.
class DealySoundActivation : public Component {
public:
    void Start() override { StartRoutine(Wait()); }

private:
    Routine Wait();
};

}  // namespace game
