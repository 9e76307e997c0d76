#include "vehicles/ai/PositioningAIControl.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

void PositioningAIControl::Start() {
    const auto giveUp = [this](const char* missing) {
        Log::Error(missing);
        SetEnabled(false);
    };
    if (!AIPath) AIPath = *Trundor::AIPath::FirstPath;
    if (!AIPath) return giveUp("AIPath not found");
    if (!AIConfigAsset) AIConfigAsset = AIPath->AIConfigAsset;
    if (!AIConfigAsset) return giveUp("AIConfig not found");
    BaseAIConfig = AIConfigAsset->AIConfig;
    TakeWheel();

    // The driver begins at the point of the path that is nearest to his car.
    float nearest = INFINITY;
    for (float dist = 0;; dist += 0.5f) {
        const Trundor::AIPath::RoutePoint point = AIPath->GetRoutePoint(dist);
        const float away = (point.Position - transform.Position()).SqrLength();
        if (away < nearest) {
            nearest = away;
            ProgressDistance = dist;
            ProgressPoint = point;
        }
        if (dist >= AIPath->Length) break;
    }
}

bool PositioningAIControl::Finished() const { return !AIPath->LoopedPath && ProgressDistance >= AIPath->Length; }

void PositioningAIControl::UpdateProgress() {
    while (Vector3::Dot(ProgressPoint.Direction, ProgressPoint.Position - transform.Position()) < 0) {
        ProgressDistance += std::max(Car->CurrentSpeed * Time().Delta(), 0.5f);
        ProgressPoint = AIPath->GetRoutePoint(ProgressDistance);
    }
    SpeedLimit = ProgressPoint.SpeedLimit;
}

AIPath::RoutePoint PositioningAIControl::TargetPointAhead() const {
    return AIPath->GetRoutePoint(ProgressDistance + BaseAIConfig.OffsetToTargetPoint +
                                 BaseAIConfig.SpeedFactorToTargetPoint * Car->CurrentSpeed);
}

AIPath::RoutePoint PositioningAIControl::TurnPredictionPointAhead() const {
    return AIPath->GetRoutePoint(ProgressDistance + BaseAIConfig.OffsetTurnPrediction +
                                 BaseAIConfig.SpeedFactorToTurnPrediction * Car->CurrentSpeed);
}

}  // namespace game::Trundor
