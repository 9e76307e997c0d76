#include "vehicles/ai/RaceAIControl.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

void RaceAIControl::Start() {
    PositioningAIControl::Start();
    if (!Car) return;
    if (auto* own = dynamic_cast<const GameBalance::RaceAIConfigAsset*>(AIConfigAsset.get()))
        RaceAIConfig = own->RaceAIConfig;
    const float height = RaceAIConfig.HitPointHeight, length = Car->Bounds.extents.z;
    const float front = Car->Bounds.extents.x + RaceAIConfig.OffsetForMainHitPoints;
    const float side = Car->Bounds.extents.x + RaceAIConfig.OffsetForAdditionalHitPoints;
    MainHitPoints = {Vector3(-front, height, length), Vector3(front, height, length),
                     Vector3(Car->Bounds.center.x, height, length + 1)};
    AdditionalHitPoints = {Vector3(-side, height, -length), Vector3(side, height, -length)};
}

void RaceAIControl::PhysicsStep() {
    if (!Car) return;
    HandBrake = Finished();
    if (HandBrake) {
        Horizontal = 0;
        SetVertical(0);
        return;
    }
    UpdateProgress();
    if (!HasWheel()) return;
    if (Reverse) return BackUp();
    Drive();
    LookAhead();
    LookAside();
}

void RaceAIControl::Drive() {
    TargetPoint = TargetPointAhead();
    const float bend = SpeedFactor(LookAngle(TurnPredictionPointAhead().Position));
    const float slowest = BaseAIConfig.MinSpeed;
    float wanted = std::clamp(slowest + bend * (SpeedLimit - slowest), slowest, BaseAIConfig.MaxSpeed);
    if (AheadRB) {
        float speed = Math::Lerp(AheadRB->Velocity().Length(), wanted, RaceAIConfig.Aggressiveness);
        speed = Math::Lerp(speed, wanted, (DistanceToAheadCollider - 2) / RaceAIConfig.ObstacleHitDistance);
        wanted = std::min(wanted, speed);
    }
    SetVertical(Throttle(std::min(SpeedLimit, wanted)));

    // Part of the speed at which the driver changes his line. He keeps behind a moving vehicle until it is near, but
    // goes round things that stand as soon as he sees them.
    const bool isBlocked = DistanceToAheadCollider < INFINITY, follows = AheadRB && AheadRB->Velocity().Length() > 1;
    const float haste = follows ? 1 - DistanceToAheadCollider / RaceAIConfig.ObstacleHitDistance : isBlocked ? 1 : 0.2f;
    CurrentHorizontalOffset = Math::MoveTowards(CurrentHorizontalOffset, ChooseSide(),
                                                haste * Time().Delta() * RaceAIConfig.ChangeHorizontalOffsetSpeed);
    CurrentHorizontalOffset =
        std::clamp(CurrentHorizontalOffset, -TargetPoint.OvertakeZoneLeft, TargetPoint.OvertakeZoneRight);
    const Vector3 aside = Vector3::Cross(TargetPoint.Direction.Normalized(), Vector3::Up) * -CurrentHorizontalOffset;
    SteerTo(LookAngle(TargetPoint.Position + aside));
    WatchForBeingStuck(false);
}

// How many metres to the right of the path the driver should go to pass obstacles; negative: to the left.
float RaceAIControl::ChooseSide() const {
    const float left = -TargetPoint.OvertakeZoneLeft, right = TargetPoint.OvertakeZoneRight;
    if (MainHits[0] && MainHits[1])
        return BaseAIConfig.OffsetToTargetPoint != 0 && MainHits[0].distance < MainHits[1].distance ? right : left;
    if (MainHits[0]) return right;
    if (MainHits[1]) return left;
    if (MainHits[2]) return CurrentHorizontalOffset > 0 ? right : left;
    const bool free = CurrentHorizontalOffset > 0 ? !AdditionalHits[0] : !AdditionalHits[1];
    return free ? 0 : CurrentHorizontalOffset;
}

void RaceAIControl::LookAhead() {
    if (Time().Now() - LastMainHitsTime < RaceAIConfig.MainHitDellayTime) return;
    LastMainHitsTime = Time().Now();
    AheadRB = {};
    DistanceToAheadCollider = INFINITY;
    for (size_t i = 0; i < MainHits.size(); ++i) {
        const float reach = RaceAIConfig.ObstacleHitDistance;
        const Vector3 way(-MainHitPoints[i].x * RaceAIConfig.OffsetForMainHitDirections, 0, reach);
        MainHits[i] = Physics().Raycast(
            {transform.TransformPoint(MainHitPoints[i]), transform.TransformDirection(way.Normalized())},
            i == 2 ? reach / 2 : reach, RaceAIConfig.ObstacleHitMask, Triggers::Ignore);
        if (!MainHits[i] || MainHits[i].distance >= DistanceToAheadCollider) continue;
        DistanceToAheadCollider = MainHits[i].distance;
        AheadRB = MainHits[i].body;
    }
}

void RaceAIControl::LookAside() {
    if (Time().Now() - LastAdditionalHitsTime < RaceAIConfig.AdditionalHitDellayTime) return;
    LastAdditionalHitsTime = Time().Now();
    for (size_t i = 0; i < AdditionalHits.size(); ++i)
        AdditionalHits[i] = Physics().Raycast({transform.TransformPoint(AdditionalHitPoints[i]), transform.Forward()},
                                              RaceAIConfig.ObstacleHitDistance + Car->Bounds.Size().z,
                                              RaceAIConfig.ObstacleHitMask, Triggers::Ignore);
}

}  // namespace game::Trundor
