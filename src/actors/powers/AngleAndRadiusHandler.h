#pragma once

#include "engine/base/Component.h"

namespace game {

// The reach and angle of an attack, for the power, drone or flying enemy on the same object.
class AngleAndRadiusHandler : public Component {
public:
    float attacklAngle = 45;  // degrees to each side of straight ahead
    float attackRadius = 5;   // metres
};

}  // namespace game
