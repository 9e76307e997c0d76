#include "vehicles/ai/PursuitAIControl.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/physics/PhysicsWorld.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

void PursuitAIControl::Start() {
    BaseAIControl::Start();
    if (auto* own = dynamic_cast<const GameBalance::PursuitAIConfigAsset*>(AIConfigAsset.get()))
        PursuitAIConfig = own->PursuitAIConfig;
    if (Car) StartHitPointDistance = Car->Size / 2 + 0.1f;
}

void PursuitAIControl::PhysicsStep() {
    if (!Car || !HasWheel()) return;
    if (Reverse) return BackUp();
    Drive();
    if (!InPursuit) LookForTarget();
}

void PursuitAIControl::Drive() {
    HandBrake = !InPursuit || !TargetRB;
    if (HandBrake) {
        Horizontal = 0;
        SetVertical(0);
        return;
    }
    const auto ahead = [this](float seconds) { return TargetRB->Position() + TargetRB->Velocity() * seconds; };
    const Vector3 target = ahead(BaseAIConfig.OffsetToTargetPoint + BaseAIConfig.SpeedFactorToTargetPoint);
    const Vector3 later = ahead(BaseAIConfig.OffsetTurnPrediction + BaseAIConfig.SpeedFactorToTurnPrediction);
    const float slowest = BaseAIConfig.MinSpeed, fastest = BaseAIConfig.MaxSpeed;
    const bool behind = transform.InverseTransformPoint(target).z < 0;
    SetVertical(Throttle(behind ? slowest : slowest + SpeedFactor(LookAngle(later)) * (fastest - slowest)));
    SteerTo(LookAngle(target));
    WatchForBeingStuck(false);
}

void PursuitAIControl::LookForTarget() {
    if (!TargetRB) return;
    const Vector3 way = TargetRB->Position() - transform.Position();
    const float near = PursuitAIConfig.VisibilityAreaIgnoreObstacle;
    if (way.SqrLength() < near * near) {
        InPursuit = true;
        return;
    }
    if (Time().Now() - LastHitTime < PursuitAIConfig.HitDellayTime) return;
    LastHitTime = Time().Now();
    const Vector3 direction = way.Normalized();
    const Vector3 eye =
        transform.Position() + direction * StartHitPointDistance + Vector3::Up * PursuitAIConfig.HitPointHeight;
    InPursuit = Vector3::Dot(transform.Forward(), direction) > 0 &&
                Physics()
                        .Raycast({eye, direction}, PursuitAIConfig.VisibilityArea, PursuitAIConfig.ObstacleHitMask,
                                 Triggers::Ignore)
                        .body == TargetRB;
}

}  // namespace game::Trundor
