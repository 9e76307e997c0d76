// Steering, and the help with it that makes a drift last instead of ending in a spin.

#include <cmath>

#include "core/UsualFrame.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "vehicles/kit/Car.h"
#include "vehicles/kit/Wheel.h"

namespace game::Trundor {

float Car::HorizontalControl() const { return CarControl && !BlockControl ? CarControl->Horizontal : 0; }

void Car::UpdateSteering() {
    const bool drifts = std::abs(VelocityAngle) > 0.001f && std::abs(VelocityAngle) < Steer.MaxVelocityAngleForHelp &&
                        CurrentSpeed > Steer.MinSpeedForHelp && _CurrentGear > 0;
    float help = 0;
    if (drifts) {
        if (std::ranges::any_of(SteeringWheels, [](const auto& wheel) { return wheel && wheel->IsGrounded(); }))
            HelpAngularVelocity();
        help = std::clamp(VelocityAngle * Steer.HelpDriftIntensity, -Steer.MaxSteerAngle, Steer.MaxSteerAngle);
    } else if (CurrentSpeed < Steer.MinSpeedForHelp && CurrentAcceleration > 0 && CurrentBrake > 0) {
        // With throttle and brake together the car turns on the spot, with smoking tyres.
        const Vector3 turning = RB->AngularVelocity();
        const float turn = Steer.HandBrakeAngularHelpCurve(std::abs(turning.y)) * HorizontalControl() * 5;
        RB->SetAngularVelocity(turning.WithY(turn));
    }

    const float limit = Steer.SteerLimitCurve(CurrentSpeed);
    const float part = Steer.EnableSteerLimit && VehicleDirection() == 1 ? limit : 1;
    const float wanted =
        std::clamp(help + HorizontalControl() * Steer.MaxSteerAngle * part, -Steer.MaxSteerAngle, Steer.MaxSteerAngle);
    const bool towardsWay = (CurrentSteerAngle < PrevSteerAngle && CurrentSteerAngle > VelocityAngle) ||
                            (CurrentSteerAngle > PrevSteerAngle && CurrentSteerAngle < VelocityAngle);
    const Curve& rate = !drifts || towardsWay ? Steer.SteerChangeSpeedToVelocity : Steer.SteerChangeSpeedFromVelocity;
    PrevSteerAngle = CurrentSteerAngle;
    CurrentSteerAngle = Math::MoveTowards(CurrentSteerAngle, wanted,
                                          limit * rate(std::abs(VelocityAngle - CurrentSteerAngle)) * Time().Delta());
    for (const Ref<Wheel>& wheel : SteeringWheels)
        if (wheel) wheel->SetSteerAngle(CurrentSteerAngle);
}

void Car::HelpAngularVelocity() {
    if (!UseAngularVelocity) return;
    const Vector3 turning = RB->AngularVelocity();
    const float steering = HorizontalControl(), rate = std::abs(turning.y);
    const Curve& change = steering * turning.y >= 0 ? Steer.PositiveChangeIntensity : Steer.OppositeChangeIntensity;
    const float help = steering * (Time().Delta() / UsualPhysicsStep);
    float turn = turning.y + Steer.AngularHelperCurve(std::abs(VelocityAngle)) * help * change(rate);
    if (InHandBrake())  // the part of this curve for the hand brake lies to the left of zero
        turn += Steer.HandBrakeAngularHelpCurve(-std::abs(turn)) * help * Math::Clamp01(CurrentSpeed / 30);
    RB->SetAngularVelocity(turning.WithY(turn));
}

void Car::TurnSteerWheel() {
    if (!SteerWheel) return;
    const float turned = CurrentSteerAngle / Steer.MaxSteerAngle * SteerWheelMaxAngle;
    SteerWheel->SetLocalRotation(Quaternion::AngleAxis(SteerWheelStartXAngle, Vector3::Right) *
                                 Quaternion::AngleAxis(turned, Vector3::Back));
}

}  // namespace game::Trundor
