#pragma once

#include "engine/base/Component.h"

namespace game {

// How far and how wide an attack reaches, for whatever stands on the same object: a power, a drone, a flying enemy.
class AngleAndRadiusHandler : public Component {
public:
    float attacklAngle = 45;  // degrees to each side of straight ahead
    float attackRadius = 5;   // metres
};

}  // namespace game
