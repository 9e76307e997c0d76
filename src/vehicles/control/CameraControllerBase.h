#pragma once

#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/base/Routine.h"
#include "vehicles/control/InitializePlayer.h"

namespace game::Trundor {

class UserInput;

// One way to see a vehicle. The markers give the camera's place for a small and for a large one.
struct CameraPreset {
    std::string PresetName;
    bool FirstPerson = false;  // the view from the driver's seat, if the vehicle has one
    Ref<Transform> MinCameraLocalPosition, MaxCameraLocalPosition;  // read once, then destroyed
    float MinTargetVehicleSize = 5, MaxTargetVehicleSize = 40;      // metres
    bool EnableGForceOffset = false;
    float AccelerationGForceMultiplier = 20, BrakeGForceMultiplier = 10, GForceLerp = 0.01f;
    bool EnableVelocityOffset = true;
    float SetPositionSpeed = 10, RotatedManuallySetPositionSpeed = 50;  // a second
    float VelocityMultiplier = 0;  // seconds of the vehicle's way that the camera looks ahead
    bool EnableRotation = false;   // the camera turns with the vehicle, and as the player drags it
    float MinVerticalAngle = -15, MaxVerticalAngle = 40;  // degrees
    float MinDistanceForRotation = 0.1f;
    float SetRotationSpeed = 5;
    float AdditionalRotationMultiplier = 0.5f;  // degrees of lead for each degree of drift
    float StandardFOV = 60, BoostFOV = 75, ChangeFovSpeed = 5;
    bool EnableShake = true;
    Vector2 ShakeCameraRadius{0.08f, 0.08f};  // metres
    float ShakeSpeed = 1;
    float MinSpeedForStartShake = 15, MaxSpeedForMaxShake = 60;  // metres a second

    void Init();
    Vector3 GetLocalPosition(float size) const;
    Quaternion GetLocalRotation(float size) const;

private:
    Pose minPose, maxPose;
};

// A camera that follows a vehicle: a rig of objects, from the outside in, each with one task. Derived classes decide
// how it follows; the views, the wind and the shaking are here.
class CameraControllerBase : public InitializePlayer {
public:
    std::vector<CameraPreset> CameraPresets;
    Ref<Transform> HorizontalRotation, VerticalRotation, CameraViewTransform, CameraShakeTransform;
    Ref<Camera> MainCamera;
    float ChangeCameraSpeed = 5;
    uint32_t ObstacleMask = 0;        // layers of obstacles, which the camera stays in front of
    float DistanceToObstacle = 0.1f;  // metres
    Ref<AudioSource> SpeedWindSource;
    float WindSoundStartSpeed = 20, WindSoundMaxSpeed = 100;  // metres a second
    float WindSoundStartPitch = 0.6f, WindSoundMaxPitch = 1.5f;
    int PlayerIndex = 0;  // the chosen view is stored for this player

    void SetNextCamera();
    virtual void SoftMoveCamera();  // glides to the place that the view gives it
    void UpdateActiveCamera(bool fastCameraRotation);
    // The view that the player has chosen; one from outside if the vehicle has no seat to look from.
    CameraPreset& ActivePreset();

    bool Initialize(VehicleController* vehicle) override;

    void Wake() override;
    void Start() override;
    void OnDestroy() override;

protected:
    virtual Vector3 FindTargetPoint() const;  // the point that the camera follows; asked once a frame
    virtual void OnReady() {}                 // called once vehicle, driver and view are there
    virtual void OnSoftMove() {}              // called while the camera glides to another view
    virtual float VehicleSpeed() const;       // for wind and shaking
    Vector3 TargetPoint();
    bool CheckObstacles();  // moves the camera in front of obstacles; returns whether there is one
    void UpdateFieldOfView();
    void UpdateEffects();
    void OnResetCar();

    int ActivePresetIndex = -1;
    float SqrMinDistance = 0;
    float SetCameraSpeed = 10;
    Quaternion TargetHorizontalRotation;
    float CurrentManualRotationAngle = 0, TargetManualRotationAngle = 0, TargetVerticalRotation = 0;  // degrees
    Vector3 PrevTargetPoint, LocalCameraPos;
    float RayDistance = 0;
    Ref<UserInput> UserControl;  // the player's, also while a computer drives
    RoutineHandle SoftMoveCameraCoroutine;

private:
    Routine WaitForVehicle();
    Routine MoveSoftly();
    void LookAhead();
    float SizeToSee() const;
    std::string PresetKey() const;

    Vector3 _TargetPoint, TargetShakeCameraPos;
    int64_t CurrentFrame = -1;
};

}  // namespace game::Trundor
