#include "vehicles/kit/Trailer.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "vehicles/effects/CarLighting.h"
#include "vehicles/kit/Car.h"
#include "vehicles/kit/Wheel.h"

namespace game::Trundor {

void Trailer::Wake() {
    VehicleController::Wake();
    if (!TrailerSupportObject) Log::Error("[" + Name() + "] trailer without TrailerSupportObject");
    SupportTargetPos = DisconnectedSupportPosition;
    if (!CarLighting) CarLighting = Ref<Trundor::CarLighting>(GetComponent<Trundor::CarLighting>());
}

void Trailer::ConnectVehicle(Car* car) {
    if (ConnectedToCar && ConnectedToCar != car) ConnectedToCar->ConnectedTrailer = {};
    const auto lightsOf = [](Car& towing) { return towing.GetComponent<Trundor::CarLighting>(); };
    if (ConnectedToCar)
        if (auto* lights = lightsOf(*ConnectedToCar)) lights->AdditionalLighting = {};
    ConnectedToCar = Ref<Car>(car);
    if (car) CreateJoint(*car);
    auto* lights = car ? lightsOf(*car) : nullptr;
    if (lights) lights->AdditionalLighting = CarLighting;
    if (CarLighting) CarLighting->ShowLights(lights ? lights->ShownLights() : 0);
    SupportTargetPos = car ? ConnectedSupportPosition : DisconnectedSupportPosition;
}

float Trailer::GapTo(const Car& car) const {
    const Transform* hitch = car.TrailerConnectorPosition.Get();
    return hitch ? Vector3::Distance(hitch->Position(), TrailerConnectorPosition->Position()) : INFINITY;
}

void Trailer::ConnectNearest() {
    const auto cars = FindComponents<Car>();
    const auto gap = [this](const Car* car) { return GapTo(*car); };
    const auto nearest = std::ranges::min_element(cars, {}, gap);
    constexpr float reach = 1;  // metres
    if (nearest == cars.end() || gap(*nearest) > reach || (*nearest)->ConnectedTrailer) return;
    (*nearest)->NearestTrailer = Ref<Trailer>(this);
    (*nearest)->TryConnectDisconnectTrailer();
}

void Trailer::CreateJoint(Car& car) {
    if (ConfigurableJoint) Destroy(ConfigurableJoint.Get());
    // The joint's limits count from how car and trailer stand when it is made, so they must stand in one line.
    // A trailer that has tipped over comes back onto its wheels, or the joint would fling both into the sky.
    const Quaternion rotation = Quaternion::LookRotation(transform.Forward(), car.transform.Up());
    transform.SetRotation(car.transform.Rotation());
    auto& joint = gameObject.AddComponent<engine::ConfigurableJoint>();
    joint.autoConnectedAnchor = false;
    joint.connectedAnchor = car.TrailerConnectorPosition->LocalPosition();
    joint.anchor = TrailerConnectorPosition->LocalPosition();
    joint.axis = JointConfig.Axis;
    joint.xMotion = JointConfig.XMotion;
    joint.yMotion = JointConfig.YMotion;
    joint.zMotion = JointConfig.ZMotion;
    joint.angularXMotion = JointConfig.AngularXMotion;
    joint.angularYMotion = JointConfig.AngularYMotion;
    joint.angularZMotion = JointConfig.AngularZMotion;
    joint.lowAngularXLimit = JointConfig.LowAngularXLimit;
    joint.highAngularXLimit = JointConfig.HighAngularXLimit;
    joint.angularYLimit = JointConfig.AngularYLimit;
    joint.angularZLimit = JointConfig.AngularZLimit;
    joint.Connect(car.RB.Get());
    transform.SetRotation(rotation);
    joint.linearLimit = GapTo(car);
    joint.linearLimitSpring = 1e7f;
    joint.breakForce = JointConfig.BrakeForce;
    joint.breakTorque = JointConfig.BreakTorque;
    ConfigurableJoint = joint;
}

void Trailer::PhysicsStep() {
    VehicleController::PhysicsStep();
    if (ConfigurableJoint && !ConnectedToCar) {
        ConnectVehicle(nullptr);  // also when the car is gone
        Destroy(ConfigurableJoint.Get());
        ConfigurableJoint = {};
    }
    if (!IsSimulatedHere()) return;
    MoveLeg();
    if (!ConfigurableJoint && ConnectedToCar) ConnectedToCar->TryConnectDisconnectTrailer();  // the joint broke
    const bool closes = ConfigurableJoint && ConfigurableJoint->linearLimit > 0;
    if (closes) PullTogether();

    // A tiny torque keeps the wheels from falling asleep while they are pulled.
    const float awake = closes || (ConnectedToCar && ConnectedToCar->CurrentGear() != 0) ? 1e-7f : 0;
    const float brake = !closes && ConnectedToCar ? ConnectedToCar->CurrentBrake : 0;
    for (const Ref<Wheel>& wheel : Wheels) {
        if (!wheel) continue;
        wheel->SetMotorTorque(awake, true);
        wheel->SetBrakeTorque(brake);
    }
}

void Trailer::MoveLeg() {
    if (!TrailerSupportObject) return;
    Transform& leg = TrailerSupportObject->GetTransform();
    if (leg.LocalPosition() != SupportTargetPos)
        leg.SetLocalPosition(Vector3::MoveTowards(leg.LocalPosition(), SupportTargetPos, Time().Delta()));
}

void Trailer::PullTogether() {
    float& gap = ConfigurableJoint->linearLimit;
    gap = gap < 0.01f ? 0 : Math::Lerp(gap, 0, Time().Delta() * ConnectSpeed);
}

}  // namespace game::Trundor
