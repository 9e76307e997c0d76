#pragma once

#include <vector>

#include "engine/physics/Wheel.h"
#include "vehicles/damage/MoveableDO.h"
#include "vehicles/kit/GroundConfig.h"

namespace game::Trundor {

class VehicleController;

// A wheel of a vehicle, beside the engine's wheel on the same object. It knows what ground it rolls on and how it
// slides, moves the visible wheel, and falls off when it is destroyed.
class Wheel : public MoveableDO {
public:
    float SteerPercent = 0;  // part of the car's steering angle; negative at the rear
    bool DriveWheel = false;
    bool HandBrakeWheel = false;
    float MaxBrakeTorque = 0;  // newton metres
    Ref<Transform> WheelView;
    Ref<Transform> BrakeSupport;      // moves with the wheel but does not roll
    float MaxVisualDamageAngle = 5;   // degrees that the wheel stands askew after damage worth all its health
    bool UpdateWheelPosition = true;  // the visible wheel follows the spring, and can fall off

    Ref<engine::Wheel> WheelCollider;
    Ref<VehicleController> Vehicle;
    float CurrentForwardSlip = 0, CurrentSidewaysSlip = 0;  // smoothed, never negative
    float SlipNormalized = 0;                               // 0: the tyre holds, 1: it only slides
    float OwnersSlip = 0;                                   // SlipNormalized on the device that moves the vehicle
    float WheelTemperature = 0;                             // 0 to 1, rises while the tyre slides
    Vector3 HitPoint;                                       // where the tyre last touched the ground
    bool StopEmitFX = false;
    Vector3 LocalPositionOnAwake;
    Vector3 Position;  // of the visible wheel, in this frame
    Quaternion Rotation;

    void SetMotorTorque(float torque, bool forced = false);  // only drive wheels take it, unless `forced`
    void SetBrakeTorque(float pedal);                        // 0 to 1
    void SetHandBrake(bool on);                              // replaces the brake pedal
    void SetSteerAngle(float degrees);

    bool IsSteeringWheel() const;
    bool IsGrounded() const;  // always false for a destroyed wheel
    float Radius() const { return WheelCollider->radius; }
    float RPM() const { return WheelCollider->Rpm(); }
    float CurrentMaxSlip() const { return std::max(CurrentForwardSlip, CurrentSidewaysSlip); }
    bool HasForwardSlip() const;  // the tyre only slides in that direction
    bool HasSideSlip() const;
    const WheelHit& GetHit() const { return Hit; }  // has no collider while the wheel is in the air

    const GroundConfigRef& CurrentGroundConfig() const { return ground; }
    void SetCurrentGroundConfig(const GroundConfigRef& config);  // also gives the tyre the grip of that ground

    void SetDamage(float damage) override;
    void DoDeath() override;

    void Wake() override;
    void PhysicsStep() override;
    void Update() override;

private:
    // Everything on which the pose of the visible wheel depends.
    struct Look {
        uint32_t transform = 0, view = 0;  // versions
        float angle = 0, compression = 0, steerAngle = 0;
        bool operator==(const Look&) const = default;
    };
    Look CurrentLook() const;
    void ForgetSlip();

    Look shown;

    WheelHit Hit;
    GroundConfigRef ground;
    std::vector<Ref<Transform>> ViewChilds;
};

}  // namespace game::Trundor
