#include "vehicles/tank/SimpleKit.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/base/RandomSource.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"

namespace game::TankKit {

// --- The car ---

void Car::Start() {
    rb = Ref<Body>(GetComponent<Body>());
    if (rb) rb->SetCenterOfMass(centerOfMass);
    aSource = Ref<AudioSource>(GetComponent<AudioSource>());
    for (wheel& each : wheels)
        if (each.wheelC) each.antiStuck = Ref<AntiStuck>(each.wheelC->GetComponent<AntiStuck>());
}

void Car::Update() {
    if (aSource) aSource->SetEnabled(controlVehicle);
    if (auto* gun = GetComponent<Gun>()) gun->gunsActive = controlVehicle;
    if (auto* turret = GetComponent<Turret>()) turret->turretActive = controlVehicle;
    if (!controlVehicle || !rb) return;
    currentSpeed = rb->Velocity().Length() * 3.6f;
    const bool brakes = Input().Held(Key::Space);
    for (const wheel& each : wheels) {
        if (!each.wheelC) continue;
        each.wheelC->brakeTorque = brakes ? maxBrakeTorque : 0;
        each.wheelC->motorTorque =
            !brakes && each.motorTorque && currentSpeed < topSpeed ? motorForce * m_verticalInput : 0;
    }
    if (aSource) aSource->pitch = currentSpeed / topSpeed + 1;
}

void Car::PhysicsStep() {
    if (controlVehicle) {
        m_horizontalInput = Input().Axis("Horizontal");
        m_verticalInput = Input().Axis("Vertical");
    }
    for (const wheel& each : wheels) {
        if (!each.wheelC) continue;
        if (each.wheelT) {
            const Pose pose = each.wheelC->GetPose();
            each.wheelT->SetPose(pose.position, pose.rotation);
        }
        if (controlVehicle && each.steering) each.wheelC->steerAngle = m_horizontalInput * each.steeringAngle;
    }
}

// --- The camera ---

void OrbitCamera::Start() { cam = Ref<Camera>(GetComponent<Camera>()); }

void OrbitCamera::PhysicsStep() {
    Transform* pivot = transform.Parent();
    if (!pivot || !target) return;
    pivot->SetPosition(target->Position());
    const float seconds = Time().Delta(), part = Math::Clamp01(aimingTime * seconds);
    if (!CameraDisabled) {
        _LocalRotation.x += Input().Axis("Mouse X") * MouseSensitivity;
        _LocalRotation.y =
            Math::Clamp(_LocalRotation.y - Input().Axis("Mouse Y") * MouseSensitivity, minRotation, maxRotation);
        const bool aims = stabilizeWeapons && Input().Held(Key::MouseRight);
        _CameraDistance = Math::Lerp(_CameraDistance, aims ? aimingCameraDistance : cameraDistance, part);
        _CameraFov = Math::Lerp(_CameraFov, aims ? aimingCameraFOV : cameraFOV, part);
    }
    const Quaternion wanted = Quaternion::Euler({_LocalRotation.y, _LocalRotation.x, 0});
    const float turn = Math::Clamp01(seconds * OrbitDampening);
    if (stabilizeWeapons)
        pivot->SetRotation(Quaternion::Slerp(pivot->Rotation(), wanted, turn));
    else
        pivot->SetLocalRotation(Quaternion::Slerp(pivot->LocalRotation(), wanted, turn));
    if (cam) cam->fieldOfView = _CameraFov;
    transform.SetLocalPosition({0, 0, Math::Lerp(transform.LocalPosition().z, -_CameraDistance, part)});
}

// --- The switch ---

void VehicleSwitch::Start() {
    for (GameObject* vehicle : GameObject::FindAllWithTag(vehiclesTag)) vehicles.emplace_back(vehicle);
    if (vehicles.empty()) return;
    vehicleIndex = Random().Range(0, int(vehicles.size()));
    SelectVehicle();
}

void VehicleSwitch::SelectVehicle() {
    for (int i = 0; i < int(vehicles.size()); ++i) {
        if (!vehicles[i]) continue;
        const bool chosen = i == vehicleIndex;
        const auto* turret = vehicles[i]->GetComponent<Turret>();
        if (chosen && cam && turret) cam->target = turret->cameraTarget;
        if (auto* car = vehicles[i]->GetComponent<Car>()) car->controlVehicle = chosen;
        if (auto* tank = vehicles[i]->GetComponent<Tank>()) tank->controlVehicle = chosen;
    }
}

void VehicleSwitch::Update() {
    const int count = int(vehicles.size());
    const int step = int(Input().Pressed(nextVehicle)) - int(Input().Pressed(previousVehicle));
    if (!count || !step) return;
    vehicleIndex = (vehicleIndex + step + count) % count;
    SelectVehicle();
}

}  // namespace game::TankKit
