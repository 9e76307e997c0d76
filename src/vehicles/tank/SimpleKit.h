#pragma once

// No scene of the game has any of these components.

#include "engine/input/Key.h"
#include "engine/render/Camera.h"
#include "vehicles/tank/TankKit.h"

// A car without an engine model, and what a scene needs to try vehicles out: a switch between them, a camera that
// circles round them, and signs that face it.
namespace game::TankKit {

struct wheel {
    Ref<engine::Wheel> wheelC;
    Ref<Transform> wheelT;  // the visible one
    bool motorTorque = true, steering = true;
    float steeringAngle = 20;  // degrees
    Ref<AntiStuck> antiStuck;
};

class Car : public Component {
public:
    bool controlVehicle = false;
    Vector3 centerOfMass{0, -1, 0};
    std::vector<wheel> wheels;
    float maxBrakeTorque = 1000, motorForce = 1500;  // newton metres of one wheel
    float topSpeed = 150, currentSpeed = 0;          // kilometres an hour

    void Start() override;
    void Update() override;
    void PhysicsStep() override;

private:
    Ref<Body> rb;
    Ref<AudioSource> aSource;
    float m_horizontalInput = 0, m_verticalInput = 0;
};

// Circles round a target with the mouse; the right button aims closer. It sits below its pivot.
class OrbitCamera : public Component {
public:
    Ref<Transform> target;
    float aimingTime = 5;  // part of the way in a second
    float cameraDistance = 10, aimingCameraDistance = 4;
    float cameraFOV = 75, aimingCameraFOV = 45;
    float MouseSensitivity = 4, OrbitDampening = 10;
    float minRotation = -30, maxRotation = 90;  // degrees
    bool stabilizeWeapons = false;              // the view does not turn with the vehicle
    bool CameraDisabled = false;

    void Start() override;
    void PhysicsStep() override;

private:
    Ref<Camera> cam;
    Vector2 _LocalRotation;  // yaw and pitch
    float _CameraDistance = 10, _CameraFov = 75;
};

// Gives one vehicle after the other to the player.
class VehicleSwitch : public Component {
public:
    Ref<OrbitCamera> cam;
    Key nextVehicle = Key::C, previousVehicle = Key::V;
    std::string vehiclesTag = "Vehicles";
    std::vector<Ref<GameObject>> vehicles;
    int vehicleIndex = 0;

    void SelectVehicle();

    void Start() override;
    void Update() override;
};

class Billboard : public Component {
public:
    Ref<Transform> camTransform;

    void Start() override { originalRotation = transform.Rotation(); }
    void Update() override {
        if (camTransform) transform.SetRotation(camTransform->Rotation() * originalRotation);
    }

private:
    Quaternion originalRotation;
};

}  // namespace game::TankKit
