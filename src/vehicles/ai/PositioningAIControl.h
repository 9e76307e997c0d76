#pragma once

#include "vehicles/ai/AIPath.h"
#include "vehicles/ai/BaseAIControl.h"

namespace game::Trundor {

// A driver who follows a path. A player who takes his car does not get the wheel.
class PositioningAIControl : public BaseAIControl {
public:
    Ref<game::Trundor::AIPath> AIPath;  // none: the first one of the scene

    float ProgressDistance = 0;  // metres; it goes on growing on a loop
    AIPath::RoutePoint ProgressPoint;
    bool Finished() const;  // never on a loop

    void Start() override;

protected:
    void UpdateProgress();  // in each physics step, before he steers
    AIPath::RoutePoint TargetPointAhead() const;
    AIPath::RoutePoint TurnPredictionPointAhead() const;

    float SpeedLimit = 0;
};

}  // namespace game::Trundor
