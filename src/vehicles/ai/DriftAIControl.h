#pragma once

#include "vehicles/ai/PositioningAIControl.h"

namespace game::Trundor {

// A computer driver who drifts along his path, with the hand brake in sharp bends.
class DriftAIControl : public PositioningAIControl {
public:
    void Start() override;
    void PhysicsStep() override;

private:
    void Drive();
    void LookAhead();

    game::Trundor::DriftAIConfig DriftAIConfig;
    Ref<Body> AheadRB;
    float DistanceToAheadRB = INFINITY;
    double LastMainHitTime = -1e9;
    float StartPointDistance = 0;
};

}  // namespace game::Trundor
