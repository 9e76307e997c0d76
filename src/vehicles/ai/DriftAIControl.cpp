#include "vehicles/ai/DriftAIControl.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

void DriftAIControl::Start() {
    PositioningAIControl::Start();
    if (!Car) return;
    if (auto* own = dynamic_cast<const GameBalance::DriftAIConfigAsset*>(AIConfigAsset.get()))
        DriftAIConfig = own->DriftAIConfig;
    StartPointDistance = Car->Size / 2 + 0.5f;
}

void DriftAIControl::PhysicsStep() {
    if (!Car) return;
    if (Finished()) {
        HandBrake = true;
        Horizontal = 0;
        SetVertical(0);
        return;
    }
    UpdateProgress();
    if (!HasWheel()) return;
    if (Reverse) return BackUp();
    Drive();
    LookAhead();
}

void DriftAIControl::Drive() {
    const float angle = LookAngle((TargetPointAhead().Position + TurnPredictionPointAhead().Position) / 2);
    const float slowest = BaseAIConfig.MinSpeed, fastest = BaseAIConfig.MaxSpeed;
    float wanted = std::clamp(slowest + SpeedFactor(angle) * (fastest - slowest), slowest, fastest);
    if (AheadRB)
        wanted = std::min(wanted, Math::Lerp(AheadRB->Velocity().Length(), wanted,
                                             DistanceToAheadRB / DriftAIConfig.ObstacleHitDistance));
    const float throttle = Throttle(std::min(wanted, SpeedLimit));
    // In a sharp bend the hand brake replaces the brake pedal.
    const bool sharp = std::abs(angle) > BaseAIConfig.LookAngleSppedFactor / 2;
    HandBrake = sharp && throttle < -0.2f;
    SetVertical(sharp ? std::max(throttle, 0.0f) : throttle);
    SteerTo(angle);
    WatchForBeingStuck(true);
}

void DriftAIControl::LookAhead() {
    if (Time().Now() - LastMainHitTime < DriftAIConfig.HitDellayTime) return;
    LastMainHitTime = Time().Now();
    const Vector3 way = (transform.Forward() + Car->RB->Velocity().Normalized()) * 0.5f;
    const Vector3 eye = transform.TransformPoint({0, DriftAIConfig.HitPointHeight, 0}) + way * StartPointDistance;
    const RaycastHit hit = Physics().Raycast({eye, way.Normalized()}, DriftAIConfig.ObstacleHitDistance,
                                             DriftAIConfig.ObstacleHitMask, Triggers::Ignore);
    AheadRB = hit.body;
    DistanceToAheadRB = hit ? hit.distance : INFINITY;
}

}  // namespace game::Trundor
