#pragma once

#include <vector>

#include "engine/math/Curve.h"

namespace game::Trundor {

struct EngineConfig {
    float MaxMotorTorque = 150;     // newton metres, shared by the drive wheels
    Curve MotorTorqueFromRpmCurve;  // part of it, by thousands of turns a minute
    float MaxRPM = 7000;
    float MinRPM = 700;
    float RPMEngineToRPMWheelsFast = 15;  // how fast the engine follows: while it revs up under throttle…
    float RPMEngineToRPMWheelsSlow = 4;   // …and otherwise
    float CutOffRPM = 6800;               // where the rev limiter cuts in
    float TargetCutOffRPM = 6400;         // what it lets the engine fall to
    float CutOffTime = 0.1f;              // seconds

    bool EnableTurbo = false;
    float TurboIncreaseSpeed = 3, TurboDecreaseSpeed = 10;
    float TurboAdditionalTorque = 0.2f;  // 0.2: a fifth more at full pressure

    bool EnableBoost = false;
    float BoostAmount = 2;           // seconds
    float BoostAdditionalPower = 1;  // 1: twice the torque

    float ProbabilityBackfire = 0.2f;  // at a cut or a shift up
    float RPMToNextGear = 6500;
    float RPMToPrevGearDiff = 500;
};

struct GearboxConfig {
    float ChangeUpGearTime = 0.3f, ChangeDownGearTime = 0.2f;  // seconds without drive
    bool AutomaticGearBox = true;
    float MaxForwardSlipToBlockChangeGear = 0.5f;
    std::vector<float> GearsRatio;  // first gear first
    float MainRatio = 0;            // multiplies them all: 0 never moves
    float ReversGearRatio = 0;      // positive
};

struct SteerConfig {
    float MaxSteerAngle = 25;             // degrees
    bool EnableSteerLimit = true;         // less of it the faster the car goes forwards
    Curve SteerLimitCurve;                // part of it, by metres a second
    Curve SteerChangeSpeedToVelocity;     // degrees a second towards the way of the car, by degrees off it
    Curve SteerChangeSpeedFromVelocity;   // the same away from it
    float MaxVelocityAngleForHelp = 120;  // the driver is helped in a drift up to this angle…
    float MinSpeedForHelp = 1.5f;         // …and above this speed; below it the car can turn on the spot
    float HelpDriftIntensity = 0.8f;      // degrees of counter-steering for each degree of drift
    Curve HandBrakeAngularHelpCurve;      // radians a second with the hand brake
    Curve AngularHelperCurve;             // radians a second by the angle of the drift
    Curve PositiveChangeIntensity;        // multiplies it while steering with the turn, by radians a second…
    Curve OppositeChangeIntensity;        // …and against it
};

}  // namespace game::Trundor
