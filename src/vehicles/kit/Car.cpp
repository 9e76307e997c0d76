#include "vehicles/kit/Car.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collider.h"
#include "vehicles/kit/Trailer.h"
#include "vehicles/kit/Wheel.h"

namespace game::Trundor {

void Car::Wake() {
    VehicleController::Wake();
    if (!CarControl) CarControl = Ref<ICarControl>(GetComponent<ICarControl>());

    AllGearsRatio = {-Gearbox.ReversGearRatio * Gearbox.MainRatio, 0};
    for (const float ratio : Gearbox.GearsRatio) AllGearsRatio.push_back(ratio * Gearbox.MainRatio);
    DriveWheels.clear();
    SteeringWheels.clear();
    for (const Ref<Wheel>& wheel : Wheels) {
        if (wheel && wheel->DriveWheel) DriveWheels.push_back(wheel);
        if (wheel && wheel->IsSteeringWheel()) SteeringWheels.push_back(wheel);
    }
    if (!DriveWheels.empty()) MaxMotorTorque = Engine.MaxMotorTorque / float(DriveWheels.size());
    BoostAmount = Engine.BoostAmount;
    if (SteerWheel) SteerWheelStartXAngle = SteerWheel->LocalEulerAngles().x;
}

void Car::PhysicsStep() {
    VehicleController::PhysicsStep();
    if (!RB || !IsSimulatedHere()) return;
    VehiclePhysicsUpdate();
    if (fan) {
        const float target = std::max(0.0f, CurrentAcceleration * 1000);
        currentFanSpeed = Math::MoveTowards(currentFanSpeed, target, 10 * Time().Delta());
        fan->Rotate({currentFanSpeed, 0, 0});
    }
    TurnSteerWheel();
}

void Car::VehiclePhysicsUpdate() {
    UpdateEngine();
    UpdateTransmission();
    FixedUpdateBrakeLogic();
    UpdateSteering();
}

// With both pedals pressed the drive wheels spin while the others hold. With neither, the engine brakes gently. Cars
// without a driver roll freely.
void Car::FixedUpdateBrakeLogic() {
    const bool burnout = CurrentAcceleration > 0 && CurrentBrake > 0;
    const bool coasts = CarControl && !BlockControl && CurrentAcceleration == 0;
    constexpr float engineBrake = 0.1f;  // part of the brakes' force
    const float brake = coasts ? std::max(CurrentBrake, engineBrake) : CurrentBrake;
    for (const Ref<Wheel>& wheel : Wheels) {
        if (!wheel) continue;
        if (InHandBrake())
            wheel->SetHandBrake(true);
        else
            wheel->SetBrakeTorque(burnout && wheel->DriveWheel ? 0 : brake);
    }
}

void Car::ResetVehicle() {
    VehicleController::ResetVehicle();
    EngineRPM = MinRPM();
    SetCurrentGear(0);
}

// --- Trailer ---

void Car::TryConnectDisconnectTrailer() {
    if (ConnectedTrailer) {
        ConnectedTrailer->ConnectVehicle(nullptr);
        ConnectedTrailer = {};
    } else if (NearestTrailer) {
        ConnectedTrailer = NearestTrailer;
        ConnectedTrailer->ConnectVehicle(this);
    } else {
        return;
    }
    OnConnectTrailer();
}

// The hitch touches several colliders of the car. When it leaves one of them, the call for another one offers it again.
void Car::OnTriggerStay(Collider& other) {
    if (!(TrailerConnectorMask >> other.Layer() & 1) || !other.GetBody()) return;
    CanConnectTrailer = true;
    NearestTrailer = Ref<Trailer>(other.GetBody()->GetComponent<Trailer>());
}

void Car::OnTriggerExit(Collider& other) {
    if (ConnectedTrailer || !(TrailerConnectorMask >> other.Layer() & 1)) return;
    CanConnectTrailer = false;
    NearestTrailer = {};
}

}  // namespace game::Trundor
