#pragma once

#include "vehicles/ai/AIPath.h"
#include "vehicles/ai/BaseAIControl.h"

namespace game::Trundor {

// A computer driver who follows a path. He keeps the wheel even if a player gets into his car.
class PositioningAIControl : public BaseAIControl {
public:
    Ref<game::Trundor::AIPath> AIPath;  // null: the first path of the scene

    float ProgressDistance = 0;  // metres along the path; the number goes on growing on a loop
    AIPath::RoutePoint ProgressPoint;
    bool Finished() const;  // never true on a loop

    void Start() override;

protected:
    void UpdateProgress();  // call it in each physics step, before steering
    AIPath::RoutePoint TargetPointAhead() const;
    AIPath::RoutePoint TurnPredictionPointAhead() const;

    float SpeedLimit = 0;
};

}  // namespace game::Trundor
