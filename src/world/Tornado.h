#pragma once

#include "world/Fan.h"

namespace game {

// A fan that draws what is inside to its axis, lifts it to its upper end and spins it.
class Tornado : public Fan {
public:
    float rotationTorque = 5;
    Ref<Transform> upperPoint;  // the upper end of the axis

protected:
    void ApplyForce(Collider& part) override;
};

}  // namespace game
