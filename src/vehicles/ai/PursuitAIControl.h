#pragma once

#include "engine/physics/Body.h"
#include "vehicles/ai/BaseAIControl.h"

namespace game::Trundor {

// A computer driver who waits until he sees his target and then hunts it for good.
class PursuitAIControl : public BaseAIControl {
public:
    Ref<Body> TargetRB;
    bool InPursuit = false;

    void Start() override;
    void PhysicsStep() override;

private:
    void Drive();
    void LookForTarget();

    game::Trundor::PursuitAIConfig PursuitAIConfig;
    double LastHitTime = -1e9;
    float StartHitPointDistance = 0;
};

}  // namespace game::Trundor
