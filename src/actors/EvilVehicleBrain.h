#pragma once

#include "engine/base/Component.h"

namespace game {

// Lets a car hunt the player by itself. The car does what the brain wants as long as it is evil.
class EvilVehicleBrain : public Component {
public:
    bool evilMode = false;
    bool tempBlock = false;  // it cannot be made evil now
    bool braking = false, backGear = false;
};

}  // namespace game
