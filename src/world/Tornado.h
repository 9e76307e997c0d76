#pragma once

#include "world/Fan.h"

namespace game {

// A fan that pulls things inside it to its axis, lifts them to its upper end and spins them. Players, actors and
// light things such as bottles pass through its funnel, as they would be caught in it.
class Tornado : public Fan {
public:
    float rotationTorque = 5;
    Ref<Transform> upperPoint;  // the upper end of the axis

protected:
    void ApplyForce(Collider& part) override;
    void FinishInteraction(Collider& part) override { LetThrough(part, false); }

private:
    void LetThrough(Collider& part, bool on) const;
};

}  // namespace game
