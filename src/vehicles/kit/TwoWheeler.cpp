#include "vehicles/kit/TwoWheeler.h"

#include <cmath>

#include "core/UsualFrame.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "vehicles/kit/Wheel.h"

namespace game::Trundor {

void TwoWheeler::WakeForks(const Car& car) {
    if (Handlebar) HandlebarAwakeRotation = Handlebar->LocalRotation();
    if (FrontFork) FrontForkAwakePosition = FrontFork->LocalPosition();
    if (!RearFork || car.Wheels.size() < 2) return;
    if (!RearForkParent) {
        GameObject& pivot = GameObject::Create(RearFork->Name() + "_Parent", RearFork->Parent());
        RearForkParent = pivot.GetTransform();
        RearForkParent->SetLocalPosition(RearFork->LocalPosition());
        RearFork->SetParent(RearForkParent.Get());
    }
    const Vector3 toWheel = RearForkParent->InverseTransformPoint(car.Wheels[1]->transform.Position());
    Vector3 rest = Quaternion::LookRotation(-toWheel).EulerAngles();
    rest.x = -rest.x;
    RearForkAwakeLockRotation = Quaternion::Euler(rest);
}

void TwoWheeler::Balance(Car& car) {
    if (car.Wheels.size() < 2 || car.Wheels[0]->IsDead() || car.Wheels[1]->IsDead()) return;
    LeanRider(car);
    if (car.CurrentGear() == -1) Reverse(car);

    const float missing = TargetLean(car) - CurrentLean(car);
    const float most = Bike.RollAngualrLimit(std::abs(missing));
    const Vector3 before = car.RB->AngularVelocity();
    Vector3 turning = car.transform.InverseTransformDirection(before);
    const float steps = Time().Delta() / UsualPhysicsStep;
    turning.x += AdditionalPitchAngular * steps;
    turning.z = std::clamp(missing, -most, most);
    turning = car.transform.TransformDirection(turning);
    turning.y += AdditionalYawAngular * steps;
    // On the ground, small changes would only keep a parked bike from falling asleep.
    if (!car.VehicleIsGrounded() || Vector3::Distance(turning, before) > 0.03f) car.RB->SetAngularVelocity(turning);
}

float TwoWheeler::CurrentLean(const Car& car) const {
    const Transform& bike = car.transform;
    const Vector3 forward = bike.Forward().WithY(0) * (bike.Up().y < 0 ? -1.0f : 1.0f);
    const Vector3 side = Vector3::Cross(Vector3::Up, forward).Normalized();
    const float lean = Vector3::Angle(side, bike.Right());
    return bike.Right().y < 0 ? -lean : lean;
}

float TwoWheeler::TargetLean(const Car& car) const {
    const float limit = car.Steer.EnableSteerLimit ? car.Steer.SteerLimitCurve(car.CurrentSpeed) : 1;
    return Bike.SpeedRollAngle(car.CurrentSpeed * car.CurrentSteerAngle / limit / car.Steer.MaxSteerAngle);
}

// Leans the rider forward or back: on the ground he moves the centre of mass, in the air he turns the bike.
void TwoWheeler::LeanRider(Car& car) {
    AdditionalPitchAngular = AdditionalYawAngular = 0;
    if (!car.CarControl) return;
    const float pitch = car.CarControl->Pitch;
    AdditionalYawAngular = car.Wheels[0]->IsGrounded() ? 0 : Bike.MaxYawAngularInAir * car.CarControl->Horizontal;
    AdditionalPitchAngular = car.VehicleIsGrounded() ? 0 : Bike.MaxPitchAngularInAir * pitch;
    if (!car.VehicleIsGrounded() || !car.COM) return;
    const float rise = (car.Wheels[0]->Position.y - car.Wheels[1]->Position.y) / Bike.MaxHeightDiffWheelsForChangeCom;
    Vector3 center = car.COM->LocalPosition();
    if (pitch > 0 && FrontComPosition) center = Vector3::Lerp(FrontComPosition->LocalPosition(), center, -rise);
    if (pitch < 0 && RearComPosition) center = Vector3::Lerp(RearComPosition->LocalPosition(), center, rise);
    if (car.RB->CenterOfMass() != center) car.RB->SetCenterOfMass(center);
}

// Rolls the bike backwards, as if the rider pushed with his feet.
void TwoWheeler::Reverse(Car& car) {
    Wheel& rear = *car.Wheels[1];
    rear.SetMotorTorque(rear.RPM() == 0 ? -0.001f : 0, true);
    Vector3 velocity = car.transform.InverseTransformDirection(car.RB->Velocity());
    const float wanted = car.CarControl ? -Bike.TargetReverseSpeed * car.CarControl->BrakeReverse : 0;
    velocity.z = Math::MoveTowards(velocity.z, wanted, 5 * Time().Delta());
    car.RB->SetVelocity(car.transform.TransformDirection(velocity));
}

void TwoWheeler::TurnHandlebar(const Car& car) {
    if (Handlebar)
        Handlebar->SetLocalRotation(HandlebarAwakeRotation * Quaternion::AngleAxis(car.CurrentSteerAngle, Vector3::Up));
}

void TwoWheeler::ShowForks(const Car& car) {
    if (car.Wheels.size() < 2) return;
    TurnHandlebar(car);
    const Wheel &front = *car.Wheels[0], &rear = *car.Wheels[1];
    if (FrontFork && !front.IsDead()) {
        const Vector3 moved = front.transform.InverseTransformPoint(front.Position) + FrontForkAwakePosition;
        FrontFork->SetLocalPosition(Vector3::Lerp(FrontFork->LocalPosition(), moved, 0.5f));
    }
    if (RearFork && RearForkParent && !rear.IsDead()) {
        const Vector3 toWheel = RearForkParent->InverseTransformPoint(rear.Position);
        const Quaternion wanted = RearForkAwakeLockRotation * Quaternion::LookRotation(-toWheel);
        RearFork->SetLocalRotation(Quaternion::Slerp(RearFork->LocalRotation(), wanted, 0.5f));
    }
}

}  // namespace game::Trundor
