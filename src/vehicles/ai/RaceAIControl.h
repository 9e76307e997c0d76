#pragma once

#include <array>

#include "engine/physics/RaycastHit.h"
#include "vehicles/ai/PositioningAIControl.h"

namespace game::Trundor {

// A computer driver who races along his path. He overtakes within the zones that the path allows.
class RaceAIControl : public PositioningAIControl {
public:
    float CurrentHorizontalOffset = 0;  // metres to the right of the path

    void Start() override;
    void PhysicsStep() override;

private:
    void Drive();
    float ChooseSide() const;
    void LookAhead();
    void LookAside();

    game::Trundor::RaceAIConfig RaceAIConfig;
    AIPath::RoutePoint TargetPoint, TurnPredictionPoint;
    Ref<Body> AheadRB;
    float DistanceToAheadCollider = INFINITY;
    std::array<RaycastHit, 3> MainHits;        // left, right and middle of the front
    std::array<RaycastHit, 2> AdditionalHits;  // along the left and the right side
    std::array<Vector3, 3> MainHitPoints;
    std::array<Vector3, 2> AdditionalHitPoints;
    double LastMainHitsTime = -1e9, LastAdditionalHitsTime = -1e9;
};

}  // namespace game::Trundor
