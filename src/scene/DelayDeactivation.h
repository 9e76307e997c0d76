#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

// Switches its object off after a while.
class DelayDeactivation : public Component {
public:
    float time = 1;  // seconds
    void Start() override { StartRoutine(Wait()); }

private:
    Routine Wait();
};

}  // namespace game
