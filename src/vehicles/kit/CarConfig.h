#pragma once

#include <vector>

#include "engine/math/Curve.h"

namespace game::Trundor {

struct EngineConfig {
    float MaxMotorTorque = 150;     // newton metres, shared by the drive wheels
    Curve MotorTorqueFromRpmCurve;  // part of MaxMotorTorque, by thousands of turns a minute
    float MaxRPM = 7000;
    float MinRPM = 700;
    float RPMEngineToRPMWheelsFast = 15;  // how fast the engine follows while it revs up under throttle
    float RPMEngineToRPMWheelsSlow = 4;   // how fast the engine follows otherwise
    float CutOffRPM = 6800;               // speed at which the rev limiter cuts in
    float TargetCutOffRPM = 6400;         // speed to which the rev limiter lets the engine fall
    float CutOffTime = 0.1f;              // seconds

    bool EnableTurbo = false;
    float TurboIncreaseSpeed = 3, TurboDecreaseSpeed = 10;
    float TurboAdditionalTorque = 0.2f;  // 0.2: a fifth more at full pressure

    bool EnableBoost = false;
    float BoostAmount = 2;           // seconds
    float BoostAdditionalPower = 1;  // 1: twice the torque

    float ProbabilityBackfire = 0.2f;  // chance of a back-fire at each cut of the rev limiter and each shift up
    float RPMToNextGear = 6500;
    float RPMToPrevGearDiff = 500;
};

struct GearboxConfig {
    float ChangeUpGearTime = 0.3f, ChangeDownGearTime = 0.2f;  // seconds without drive
    bool AutomaticGearBox = true;
    float MaxForwardSlipToBlockChangeGear = 0.5f;
    std::vector<float> GearsRatio;  // first gear first
    float MainRatio = 0;            // multiplies all ratios; with 0 the car never moves
    float ReversGearRatio = 0;      // positive
};

struct SteerConfig {
    float MaxSteerAngle = 25;          // degrees
    bool EnableSteerLimit = true;      // steers less the faster the car goes forwards
    Curve SteerLimitCurve;             // part of MaxSteerAngle, by metres a second
    Curve SteerChangeSpeedToVelocity;  // degrees a second when steering towards the car's way, by degrees between both
    Curve SteerChangeSpeedFromVelocity;   // degrees a second when steering away from it
    float MaxVelocityAngleForHelp = 120;  // largest angle of a drift in which the driver is helped
    // Metres a second from which the driver is helped; below, the car can turn on the spot.
    float MinSpeedForHelp = 1.5f;
    float HelpDriftIntensity = 0.8f;  // degrees of counter-steering for each degree of drift
    Curve HandBrakeAngularHelpCurve;  // radians a second with the hand brake
    Curve AngularHelperCurve;         // radians a second by the angle of the drift
    Curve PositiveChangeIntensity;    // multiplies the help while steering with the turn, by radians a second
    Curve OppositeChangeIntensity;    // multiplies the help while steering against the turn, by radians a second
};

}  // namespace game::Trundor
