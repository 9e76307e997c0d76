#pragma once

#include "engine/base/Component.h"
#include "vehicles/kit/CarConfig.h"
#include "vehicles/kit/ICarControl.h"
#include "vehicles/kit/VehicleController.h"
#include "world/Flammable.h"

namespace game {
class CarExplosion;
}

namespace game::Trundor {

class DamageableObject;
class Trailer;

// A vehicle with an engine. Each physics step runs engine, gearbox, brakes and steering, in this order; they work on
// the wheels and, to help the driver round bends, on the body. It can also tow a trailer, and burn.
class Car : public VehicleController, public Flammable {
public:
    EngineConfig Engine;
    SteerConfig Steer;
    GearboxConfig Gearbox;
    Ref<ICarControl> CarControl;  // the driver's input; null: the one on the same object is taken
    bool BlockControl = false;    // the driver's input is ignored
    Ref<DamageableObject> EngineDamageableObject;
    Ref<Transform> fan;  // turns with the throttle
    Ref<Transform> SteerWheel;
    float SteerWheelMaxAngle = 0;  // degrees at full lock
    float sizeOffset = 0;          // metres that the camera adds to the size of the car

    Event<int> OnChangeGearAction;
    Event<> BackFireAction;

    // --- Engine (Car.Engine.cpp) ---
    float EngineRPM = 0, TargetRPM = 0;
    float EngineLoad = 0;  // -1 to 1
    bool InCutOff = false;
    float CurrentAcceleration = 0, CurrentBrake = 0;  // position of the pedals, 0 to 1
    float CurrentTurbo = 0;                           // 0 to 1
    float BoostAmount = 0;                            // seconds left; the car itself never fills it up
    bool InBoost = false;

    float MaxRPM() const { return Engine.MaxRPM; }
    float MinRPM() const { return Engine.MinRPM; }
    float CurrentMotorTorque() const;  // part of the engine's highest torque
    float EngineHealth() const;        // 0 to 1
    bool InHandBrake() const;
    void PlayBackfireWithProbability() { PlayBackfireWithProbability(Engine.ProbabilityBackfire); }
    void PlayBackfireWithProbability(float probability);

    // --- Gears: -1 reverse, 0 neutral, then forwards ---
    int CurrentGear() const { return _CurrentGear; }
    void SetCurrentGear(int gear);
    int GearCount() const { return int(AllGearsRatio.size()) - 2; }
    bool InChangeGear() const { return ChangeGearTimer > 0; }
    void NextGear();
    void PrevGear();

    // --- Steering (Car.Steering.cpp) ---
    float CurrentSteerAngle = 0;  // degrees
    float HorizontalControl() const;
    void HelpAngularVelocity();

    // --- Trailer ---
    uint32_t TrailerConnectorMask = 0;  // layers of hitches
    Ref<Transform> TrailerConnectorPosition;
    bool CanConnectTrailer = false;
    Ref<Trailer> ConnectedTrailer, NearestTrailer;
    Event<> OnConnectTrailer;  // raised when a trailer is connected, and when it is parted from the car
    virtual void TryConnectDisconnectTrailer();

    // --- Fire (Car.Fire.cpp) ---
    float health = 100;
    bool burnable = false;  // burning costs the car health
    Ref<GameObject> fireFx, steamFx;
    Ref<CarExplosion> carExplosion;  // the wreck, switched off

    virtual void VehiclePhysicsUpdate();
    virtual void FixedUpdateBrakeLogic();
    void ResetVehicle() override;

    void Wake() override;
    void PhysicsStep() override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

protected:
    struct Pedals {
        float throttle = 0, brake = 0;
    };
    // --- What the two sets of vehicles do differently ---
    virtual Pedals ReadPedals();    // the two pedals change places in reverse gear
    void TurnSteerWheel();          // turns the visible wheel in the driver's hands
    void UpdateTurbo();             // follows engine and throttle
    virtual void TakeFireDamage();  // called every half second while the car burns and is burnable

    Component& FlammableThing() override { return *this; }
    Flames GetFlames() override { return {fireFx, steamFx}; }
    void SufferFire() override;

    Pedals pedals;  // the pedals as they were last read
    std::vector<Ref<Wheel>> DriveWheels, SteeringWheels;

private:
    void UpdateEngine();
    void UpdateTransmission();
    void ShiftByItself();
    void UpdateSteering();
    float Ratio(int gear) const { return AllGearsRatio[gear + 1]; }

    std::vector<float> AllGearsRatio;  // begins with the reverse gear
    int _CurrentGear = 0;
    float ChangeGearTimer = 0, CutOffTimer = 0;  // seconds
    float MaxMotorTorque = 0;                    // torque of one drive wheel
    float PrevSteerAngle = 0, SteerWheelStartXAngle = 0, currentFanSpeed = 0;
};

}  // namespace game::Trundor
