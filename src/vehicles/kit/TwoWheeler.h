#pragma once

#include "engine/math/Curve.h"
#include "engine/math/Quaternion.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

struct BikeConfig {
    Curve SpeedRollAngle;    // degrees of lean by metres a second times steering
    Curve RollAngualrLimit;  // highest speed of leaning in radians a second, by degrees that are still missing
    float MaxHeightDiffWheelsForChangeCom = 1;  // metres between the wheels at which the rider's leaning has no effect
    float MaxPitchAngularInAir = 0.02f;         // radians a second that a leaning rider adds in each step of a jump
    float MaxYawAngularInAir = 0.02f;  // radians a second that steering adds while the front wheel is in the air
    float TargetReverseSpeed = 3;      // metres a second
};

// Holds a car with two wheels upright, lets it lean into bends and moves its forks. The motorbikes of both sets of
// vehicles derive from it and from their car.
class TwoWheeler {
public:
    BikeConfig Bike;
    Ref<Transform> Handlebar, FrontFork, RearFork;
    Ref<Transform> RearForkParent;                     // the rear fork turns about it; made if there is none
    Ref<Transform> FrontComPosition, RearComPosition;  // centres of mass while the rider leans forward and back

protected:
    void WakeForks(const Car& car);
    void Balance(Car& car);  // call it after the car's physics step; does nothing with a broken wheel
    void TurnHandlebar(const Car& car);
    void ShowForks(const Car& car);

private:
    float CurrentLean(const Car& car) const;  // degrees, positive to the left
    float TargetLean(const Car& car) const;
    void LeanRider(Car& car);
    void Reverse(Car& car);

    Quaternion HandlebarAwakeRotation, RearForkAwakeLockRotation;
    Vector3 FrontForkAwakePosition;
    float AdditionalPitchAngular = 0, AdditionalYawAngular = 0;
};

}  // namespace game::Trundor
