#include "online/vehicles/kit/CameraController.h"

#include <algorithm>
#include <cmath>

#include "core/Extentions.h"
#include "engine/base/Clock.h"
#include "engine/base/GameObject.h"
#include "engine/math/MathHelpers.h"
#include "player/LookJoystick.h"
#include "vehicles/TanksControlls.h"
#include "vehicles/control/UserInput.h"
#include "vehicles/kit/Car.h"

namespace game::TrundorCOnline {

void CameraController::PhysicsStep() {
    if (!Car || CameraPresets.empty()) return;
    CarSpeedDelta += (Car->CurrentSpeed - PrevCarSpeed - CarSpeedDelta) * Math::Clamp01(ActivePreset().GForceLerp);
    PrevCarSpeed = Car->CurrentSpeed;
}

void CameraController::LateUpdate() {
    if (!Vehicle || CameraPresets.empty()) return;
    const Trundor::CameraPreset& preset = ActivePreset();
    const float seconds = Time().Delta();
    if (preset.EnableRotation) {
        ChooseRotation();
    } else {
        TargetVerticalRotation = 0;
        TargetHorizontalRotation = {};
    }

    const float turn = seconds * preset.SetRotationSpeed;
    if (CameraRotatedManually()) {
        CurrentManualRotationAngle = Math::Lerp(CurrentManualRotationAngle, TargetManualRotationAngle, turn);
        HorizontalRotation->SetRotation(Quaternion::AngleAxis(CurrentManualRotationAngle, Vector3::Up));
    } else {
        HorizontalRotation->SetRotation(
            Quaternion::Slerp(HorizontalRotation->Rotation(), TargetHorizontalRotation, turn));
    }
    VerticalRotation->SetLocalRotation(Quaternion::Slerp(
        VerticalRotation->LocalRotation(), Quaternion::AngleAxis(TargetVerticalRotation, Vector3::Right), turn));

    const float speed = CameraRotatedManually() ? preset.RotatedManuallySetPositionSpeed : preset.SetPositionSpeed;
    SetCameraSpeed = Math::Lerp(SetCameraSpeed, speed, seconds * 5);
    if (seconds > 0) {
        const Vector3 target = TargetPoint();
        transform.SetPosition(preset.EnableVelocityOffset
                                  ? VectorExtentions::SuperSmoothLerp(transform.Position(), PrevTargetPoint, target,
                                                                      seconds, SetCameraSpeed)
                                  : target);
        PrevTargetPoint = target;
    }
    UpdateFieldOfView();
    if (!SoftMoveCameraCoroutine.IsRunning()) OnSoftMove();
    UpdateEffects();
}

// Turns the camera as the player drags it, leaves it so until the car has driven on, and otherwise keeps it behind the
// car.
void CameraController::ChooseRotation() {
    const Trundor::CameraPreset& preset = ActivePreset();
    if (!lookJoystick)
        if (GameObject* area = GameObject::FindWithTag("Vehicle look"))
            lookJoystick = Ref<LookJoystick>(area->GetComponent<LookJoystick>());
    Vector2 drag;
    if (UserControl) {
        drag = LookJoystick::DeltaPos();
        const TanksControlls* stick = TanksControlls::Instance();
        if ((!lookJoystick || !lookJoystick->IsPressed()) && stick && stick->VerticalValue != 0) drag = {};
        ManualRotation = drag != Vector2();
    }
    if (ManualRotation) {
        const float from = CameraRotatedManually() ? TargetVerticalRotation : 0;
        TargetManualRotationAngle += drag.x;
        TargetVerticalRotation = std::clamp(from - drag.y, preset.MinVerticalAngle, preset.MaxVerticalAngle);
        CurrentDistanceAfterMouseMove = DistanceAfterMouseMove;
        return;
    }
    if (CameraRotatedManually()) {
        CurrentDistanceAfterMouseMove -= Vehicle->CurrentSpeed * Time().Delta();
        return;
    }
    const Vector3 way = TargetPoint() - transform.Position();
    if (way.WithY(0).SqrLength() >= SqrMinDistance) {
        const float pitch = std::atan2(-way.y, way.WithY(0).Length()) * RadiansToDegrees;
        TargetVerticalRotation = std::clamp(pitch, preset.MinVerticalAngle, preset.MaxVerticalAngle);
        TargetHorizontalRotation = Quaternion::LookRotation(way.WithY(0));
        const float drift = std::abs(Vehicle->VelocityAngle);
        if (Vehicle->VehicleIsGrounded() && drift > 1 && drift < 120)
            TargetHorizontalRotation =
                TargetHorizontalRotation *
                Quaternion::AngleAxis(-Vehicle->VelocityAngle * preset.AdditionalRotationMultiplier, Vector3::Up);
    }
    CurrentManualRotationAngle = TargetManualRotationAngle = HorizontalRotation->EulerAngles().y;
}

void CameraController::OnSoftMove() {
    if (!CheckObstacles()) ApplyGForce();
}

// Moves the camera away from the car while that speeds up, and towards it while it brakes.
void CameraController::ApplyGForce() {
    const Trundor::CameraPreset& preset = ActivePreset();
    if (!preset.EnableGForceOffset) return;
    const float force = CarSpeedDelta > 0 ? preset.AccelerationGForceMultiplier : preset.BrakeGForceMultiplier;
    CameraViewTransform->SetLocalPosition(CameraViewTransform->LocalPosition() +
                                          Vector3::Back * (CarSpeedDelta * force));
}

}  // namespace game::TrundorCOnline
