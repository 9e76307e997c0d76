// Engine and gearbox: from the pedals to the torque of the drive wheels.

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/RandomSource.h"
#include "engine/math/MathHelpers.h"
#include "vehicles/kit/Car.h"
#include "vehicles/kit/Wheel.h"

namespace game::Trundor {

float Car::EngineHealth() const { return EngineDamageableObject ? EngineDamageableObject->HealthPercent : 1; }

float Car::CurrentMotorTorque() const {
    return Engine.MotorTorqueFromRpmCurve(EngineRPM / 1000) * (1 + CurrentTurbo * Engine.TurboAdditionalTorque) *
           (InBoost ? 1 + Engine.BoostAdditionalPower : 1);
}

bool Car::InHandBrake() const { return CarControl && CarControl->HandBrake && !BlockControl; }

void Car::PlayBackfireWithProbability(float probability) {
    if (probability >= Random().Value()) BackFireAction();
}

Car::Pedals Car::ReadPedals() {
    if (!CarControl || BlockControl) return {};
    if (Gearbox.AutomaticGearBox && _CurrentGear < 0) return {CarControl->BrakeReverse, CarControl->Acceleration};
    return {CarControl->Acceleration, CarControl->BrakeReverse};
}

void Car::UpdateEngine() {
    const float seconds = Time().Delta();
    const auto approach = [&](float& value, float target, float rate) {
        value = Math::Lerp(value, target, rate * seconds);
    };
    pedals = ReadPedals();
    CurrentAcceleration = pedals.throttle * EngineHealth();
    CurrentBrake = pedals.brake;

    if (InCutOff) {
        if (CutOffTimer > 0) {
            CutOffTimer -= seconds;
            approach(EngineRPM, Engine.TargetCutOffRPM, Engine.RPMEngineToRPMWheelsFast);
        } else {
            EngineRPM = Engine.TargetCutOffRPM;
            InCutOff = false;
        }
    }

    float wheelsRpm = 0;
    int turning = 0;
    for (const Ref<Wheel>& wheel : DriveWheels) {
        if (!wheel || !wheel->Enabled()) continue;
        wheelsRpm += wheel->RPM();
        ++turning;
    }
    wheelsRpm = turning ? wheelsRpm / float(turning) : MinRPM();

    EngineLoad = 0;
    if (!InCutOff) {
        // Out of gear, or when the wheels turn against the gear, the engine runs freely.
        const bool coupled = wheelsRpm * float(_CurrentGear) > 0 || InHandBrake();
        const float target =
            coupled ? std::abs(wheelsRpm * Ratio(_CurrentGear)) : (EngineRPM + 1000) * CurrentAcceleration;
        TargetRPM = std::clamp(target, MinRPM(), MaxRPM());
        const bool revsUp = std::abs(CurrentAcceleration) > 0.1f && TargetRPM > EngineRPM;
        EngineLoad = std::clamp((TargetRPM - EngineRPM) / 300, -1.0f, 1.0f) * CurrentAcceleration;
        approach(EngineRPM, TargetRPM, revsUp ? Engine.RPMEngineToRPMWheelsFast : Engine.RPMEngineToRPMWheelsSlow);
    }
    if (EngineRPM >= Engine.CutOffRPM) {
        PlayBackfireWithProbability();
        InCutOff = true;
        CutOffTimer = Engine.CutOffTime;
    }

    UpdateTurbo();
    InBoost = Engine.EnableBoost && CarControl && CarControl->Boost && BoostAmount > 0 && !BlockControl;
    if (InBoost) BoostAmount = std::max(0.0f, BoostAmount - seconds);
}

void Car::UpdateTurbo() {
    if (!Engine.EnableTurbo) return;
    const float pressure = Math::Clamp01(EngineRPM / Engine.CutOffRPM);
    const float target = InChangeGear() || CurrentAcceleration < 0.2f ? 0 : pressure;
    const float rate = target > CurrentTurbo ? pressure * Engine.TurboIncreaseSpeed : Engine.TurboDecreaseSpeed;
    CurrentTurbo = Math::Lerp(CurrentTurbo, target, rate * Time().Delta());
}

void Car::UpdateTransmission() {
    const float ratio = Ratio(_CurrentGear);
    const float torque = InChangeGear() ? 0 : CurrentAcceleration * CurrentMotorTorque() * MaxMotorTorque * ratio;
    const float matchedRpm = ratio != 0 ? EngineRPM / ratio : 0;
    for (const Ref<Wheel>& wheel : DriveWheels) {
        if (!wheel) continue;
        float share = torque;
        // Holds back a wheel that turns faster than the engine.
        if (matchedRpm != 0 && matchedRpm * wheel->RPM() >= 0) {
            const float tooFast = std::abs(wheel->RPM()) / (std::abs(400 / ratio) + std::abs(matchedRpm));
            if (tooFast >= 1) share *= 1 - tooFast;
        }
        wheel->SetMotorTorque(CurrentAcceleration == 0 ? 0 : share);
    }
    if (InChangeGear()) ChangeGearTimer -= Time().Delta();
    if (!InChangeGear() && Gearbox.AutomaticGearBox) ShiftByItself();
}

void Car::ShiftByItself() {
    bool slips = false, grounded = false;
    float wheelsRpm = 0;
    for (const Ref<Wheel>& wheel : DriveWheels) {
        if (!wheel) continue;
        slips |= wheel->CurrentForwardSlip > Gearbox.MaxForwardSlipToBlockChangeGear;
        grounded |= wheel->IsGrounded();
        wheelsRpm += wheel->RPM();
    }
    const int gear = _CurrentGear;
    // No shift up while the car still rolls backwards: the engine then runs freely, which doesn't mean that the car is
    // fast.
    const bool rollsAlong = wheelsRpm * float(gear) >= 0;
    if (grounded && !slips && rollsAlong && EngineRPM > Engine.RPMToNextGear && gear >= 0 && gear < GearCount()) {
        NextGear();
    } else if (gear >= 1 && (gear > 1 || EngineRPM + 10 <= MinRPM()) && Ratio(gear) != 0 &&
               Engine.RPMToNextGear > EngineRPM / Ratio(gear) * Ratio(gear - 1) + Engine.RPMToPrevGearDiff) {
        PrevGear();
    }
    // With a dead engine the pedal goes on braking, as the car could not back.
    if (_CurrentGear == 0 && CurrentBrake > 0 && EngineHealth() > 0) {
        SetCurrentGear(-1);
    } else if (_CurrentGear == 0 && CurrentAcceleration > 0) {
        SetCurrentGear(1);
    } else if ((VehicleDirection() == 0 || (_CurrentGear < 0 && wheelsRpm >= 0)) && CurrentAcceleration == 0) {
        SetCurrentGear(0);
    }
}

void Car::SetCurrentGear(int gear) {
    if (gear == _CurrentGear) return;
    _CurrentGear = gear;
    OnChangeGearAction(gear);
}

void Car::NextGear() {
    if (InChangeGear() || _CurrentGear >= GearCount()) return;
    SetCurrentGear(_CurrentGear + 1);
    ChangeGearTimer = Gearbox.ChangeUpGearTime;
    PlayBackfireWithProbability();
}

void Car::PrevGear() {
    if (InChangeGear() || _CurrentGear < 0) return;
    SetCurrentGear(_CurrentGear - 1);
    ChangeGearTimer = Gearbox.ChangeDownGearTime;
}

}  // namespace game::Trundor
