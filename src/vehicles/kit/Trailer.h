#pragma once

#include "engine/physics/ConfigurableJoint.h"
#include "vehicles/kit/VehicleController.h"

namespace game::Trundor {

class Car;
class CarLighting;

struct ConfigurableJointConfig {
    Vector3 Axis = Vector3::Up;
    JointMotion XMotion = JointMotion::Locked, YMotion = JointMotion::Limited, ZMotion = JointMotion::Locked;
    JointMotion AngularXMotion = JointMotion::Limited, AngularYMotion = JointMotion::Limited,
                AngularZMotion = JointMotion::Limited;
    float HighAngularXLimit = 100, LowAngularXLimit = -100, AngularYLimit = 20, AngularZLimit = 13;  // degrees
    float BrakeForce = 5e6f, BreakTorque = 5e6f;
};

// A vehicle without an engine that a car can hook up. Their joint first holds both hitches as far apart as they are,
// then pulls them together; it can break. A trailer that no car pulls rests on its leg.
class Trailer : public VehicleController {
public:
    Ref<Transform> TrailerConnectorPosition;
    Ref<GameObject> TrailerSupportObject;  // the leg
    Vector3 ConnectedSupportPosition, DisconnectedSupportPosition;
    float ConnectSpeed = 2;  // part of the gap that closes in a second
    ConfigurableJointConfig JointConfig;
    Ref<Trundor::CarLighting> CarLighting;  // switched like the lights of the car

    Ref<Car> ConnectedToCar;

    virtual void ConnectVehicle(Car* car);  // null: parts from the car
    void ConnectNearest();                  // hitches the trailer to the car right before it, if there is one
    float GapTo(const Car& car) const;      // metres between the two hitches; infinite if the car has none

    void Wake() override;
    void PhysicsStep() override;

protected:
    void MoveLeg();

    Vector3 SupportTargetPos;

private:
    void CreateJoint(Car& car);
    void PullTogether();

    Ref<engine::ConfigurableJoint> ConfigurableJoint;
};

}  // namespace game::Trundor
