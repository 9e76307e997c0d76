#pragma once

#include "world/Fan.h"

namespace game {

// A fan that draws what is inside to its axis, lifts it to its upper end and spins it. Its funnel lets through whoever
// flies in it.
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
