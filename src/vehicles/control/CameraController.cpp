#include "vehicles/control/CameraController.h"

#include <algorithm>
#include <cmath>

#include "actors/CombatActorBase.h"
#include "core/Extentions.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "player/UserInputManager.h"
#include "vehicles/CarController.h"
#include "vehicles/TornadoController.h"
#include "vehicles/control/UserInput.h"
#include "vehicles/kit/Trailer.h"
#include "vehicles/kit/Wheel.h"
#include "vehicles/riders/SeatedRider.h"
#include "vehicles/tank/GunsController.h"

namespace game::Trundor {

bool CameraController::Initialize(VehicleController* vehicle) {
    _cameraControlInput = {};
    _returnCameraToLookForward = true;
    keepsView = 0;
    CameraControllerBase::Initialize(vehicle);
    const auto* car = dynamic_cast<CarController*>(vehicle);
    const UserInputManager* input = UserInputManager::Instance();
    const bool hasMouse = input && input->PlatformType() == PlatformType::PC;
    // The camera aims the gun.
    if (car && hasMouse && car->GetComponent<GunsController>()) _returnCameraToLookForward = false;
    if (!car || !car->isCharacter) return IsInitialized;
    actor = Ref<CombatActorBase>(car->GetComponentInParent<CombatActorBase>(true));
    if (actor) {
        actor->horizontalCamera = HorizontalRotation;
        if (actor->weaoponsController) _returnCameraToLookForward = false;  // the player aims with it
        TargetManualRotationAngle = actor->transform.EulerAngles().y;
    }
    if (auto* tornado = car->GetComponentInParent<TornadoController>(true)) {
        tornado->HorizontalCamera = HorizontalRotation;
        tornado->SetControlledByPlayer(true);
    }
    return IsInitialized;
}

void CameraController::OnReady() {
    _cameraRotatedManually = true;
    TargetManualRotationAngle = HorizontalRotation->EulerAngles().y;
    const Transform* parent = Car->transform.Parent();
    if (parent && parent->gameObject.GetComponent<TornadoController>()) _returnCameraToLookForward = false;
}

// The speed is known only on the device that moves the vehicle. On others it counts as 0.
float CameraController::VehicleSpeed() const {
    return Vehicle && Vehicle->IsSimulatedHere() ? Vehicle->CurrentSpeed : 0;
}

Vector3 CameraController::FindTargetPoint() const {
    if (Vehicle && !Vehicle->IsSimulatedHere()) return Vehicle->transform.TransformPoint(Vehicle->Bounds.center);
    return CameraControllerBase::FindTargetPoint();
}

// Returns the velocity of what the car stands on: that of a truck or ferry that carries it, otherwise zero.
static Vector3 FloorVelocity(const Car& car) {
    for (const Ref<Wheel>& wheel : car.Wheels) {
        const Collider* floor = wheel ? wheel->GetHit().collider.Get() : nullptr;
        if (const Body* carrier = floor ? floor->GetBody() : nullptr) return carrier->VelocityAt(wheel->HitPoint);
    }
    return {};
}

// Stops a slow car when the player touches no pedal, also on a slope. A car that falls goes on falling.
void CameraController::PhysicsStep() {
    if (!Car || !Car->RB || !Car->IsSimulatedHere() || !Car->VehicleIsGrounded()) return;
    if (Car->CurrentAcceleration > 0 || Car->CurrentBrake > 0) return;
    const Vector3 velocity = Car->RB->Velocity(), floor = FloorVelocity(*Car);
    if (Vector3::Distance(velocity, floor) < Car->maxCamVelocity) Car->RB->SetVelocity(floor.WithY(velocity.y));
}

void CameraController::LateUpdate() {
    if (!Vehicle || !Vehicle->RB || CameraPresets.empty()) return;
    const float seconds = Time().RealDelta();
    _cameraControlInput.Tick();
    PlaceView(seconds);
    if (ActivePreset().EnableRotation) {
        ReadDrag();
        if (!_cameraRotatedManually) TurnBehindVehicle();
    } else {
        TargetVerticalRotation = 0;
        TargetHorizontalRotation = {};
    }
    Turn(seconds);
    Follow(seconds);
    CheckObstacles();
    const bool inside = ActivePreset().FirstPerson && Vehicle->FirstPersonCameraPos;
    if (inside) LookFromSeat(seconds);
    HideDriversHead(inside);
    UpdateFieldOfView();
    UpdateEffects();
}

void CameraController::OnDisable() { HideDriversHead(false); }

void CameraController::HideDriversHead(bool hidden) const {
    const auto* seats = Vehicle ? Vehicle->GetComponent<TarnwickOnline::VehicleSeats>() : nullptr;
    GameObject* driver = seats && !seats->_seats.empty() ? seats->_seats.front().View.Get() : nullptr;
    if (auto* rider = driver ? driver->GetComponent<SeatedRider>() : nullptr) rider->headless = hidden;
}

void CameraController::PlaceView(float seconds) {
    const float growth = actor ? actor->transform.LocalScale().x : 1;
    float size = Vehicle->Size * growth;
    if (Car) size += Car->sizeOffset + (Car->ConnectedTrailer ? Car->ConnectedTrailer->Size : 0);
    if (size > 20) size *= 0.7f;
    const Vector3 place = Vehicle->camOffset * growth + ActivePreset().GetLocalPosition(size);
    LocalCameraPos = Vector3::Lerp(CameraViewTransform->LocalPosition(), place, seconds * speed);
    CameraViewTransform->SetLocalPosition(LocalCameraPos);
    CameraViewTransform->SetLocalRotation(ActivePreset().GetLocalRotation(size));
    // Reaches past the camera, to find the wall that holds it back again in the next frame. Else the view would shake.
    RayDistance = LocalCameraPos.Length() + DistanceToObstacle;
}

void CameraController::ReadDrag() {
    const Vector2 drag = _cameraControlInput.Delta();
    dragged = _cameraControlInput.HasInput() ? dragged + drag : Vector2();
    const UserInputManager* input = UserInputManager::Instance();
    const bool hasMouse = input && input->PlatformType() == PlatformType::PC;
    const bool turns = hasMouse ? _cameraControlInput.HasInput() : drag != Vector2();
    const bool wasTurned = _cameraRotatedManually;
    // A mouse can't be held like a finger: the farther it has turned the view, the longer the view stays so once the
    // player drives.
    constexpr float longest = 1.5f, aPixel = 0.02f;  // seconds
    if (hasMouse && turns)
        keepsView = std::min(keepsView + drag.Length() * aPixel, longest);
    else if (actor || Vehicle->VehicleDirection() != 0)
        keepsView = std::max(keepsView - Time().RealDelta(), 0.0f);
    // A thumb that rests on a pedal, or slips a little, must not keep the view from turning with the car.
    const float slip = hasMouse || !_cameraControlInput.BeganOnControl() ? 0 : Input().ScreenSize().y * 0.05f;
    const bool holds = _cameraControlInput.HasInput() && (wasTurned || dragged.Length() >= slip);
    if (_returnCameraToLookForward) _cameraRotatedManually = holds || keepsView > 0;
    if (!turns) return;
    const CameraPreset& preset = ActivePreset();
    if (!wasTurned) TargetVerticalRotation = 0;
    TargetManualRotationAngle += drag.x * preset.SetRotationSpeed;
    TargetVerticalRotation = std::clamp(TargetVerticalRotation - drag.y * preset.SetRotationSpeed,
                                        preset.MinVerticalAngle, preset.MaxVerticalAngle);
}

void CameraController::TurnBehindVehicle() {
    const Vector3 ahead = Vehicle->transform.Position() + Vehicle->transform.Forward() * 3;
    const Vector3 way = (ahead - transform.Position()).WithY(0);
    constexpr float tooNear = 0.1f;  // square metres
    if (way.SqrLength() >= tooNear) {
        TargetHorizontalRotation = Quaternion::LookRotation(way);
        const float drift = std::abs(Vehicle->VelocityAngle);
        if (Vehicle->IsSimulatedHere() && Vehicle->VehicleIsGrounded() && drift > 1 && drift < 120)
            TargetHorizontalRotation =
                TargetHorizontalRotation *
                Quaternion::AngleAxis(-Vehicle->VelocityAngle * ActivePreset().AdditionalRotationMultiplier,
                                      Vector3::Up);
    }
    TargetManualRotationAngle = CurrentManualRotationAngle = HorizontalRotation->EulerAngles().y;
}

void CameraController::Turn(float seconds) {
    const float rate = seconds * (_cameraRotatedManually ? 10 : 4);
    const Quaternion heading = _cameraRotatedManually ? Quaternion::AngleAxis(TargetManualRotationAngle, Vector3::Up)
                                                      : TargetHorizontalRotation;
    if (!_cameraRotatedManually) TargetVerticalRotation = 0;
    HorizontalRotation->SetRotation(Quaternion::Slerp(HorizontalRotation->Rotation(), heading, rate));
    VerticalRotation->SetLocalRotation(Quaternion::Slerp(
        VerticalRotation->LocalRotation(), Quaternion::AngleAxis(TargetVerticalRotation, Vector3::Right), rate));
}

void CameraController::Follow(float seconds) {
    const CameraPreset& preset = ActivePreset();
    const float wanted = _cameraRotatedManually ? preset.RotatedManuallySetPositionSpeed : preset.SetPositionSpeed;
    SetCameraSpeed = Math::Lerp(SetCameraSpeed, wanted, Time().Delta() * 5);
    const Vector3 target = TargetPoint();
    if (preset.EnableVelocityOffset && seconds > 0) {
        const Vector3 at = transform.Position();
        const Vector3 level = Vector3::Lerp(at, Vehicle->transform.Position(), seconds * SetCameraSpeed);
        const float height = VectorExtentions::SuperSmoothLerp(at, PrevTargetPoint, target, seconds, SetCameraSpeed).y;
        transform.SetPosition({level.x, Math::Lerp(at.y, height, seconds * SetCameraSpeed), level.z});
    } else {
        transform.SetPosition(target);
    }
    PrevTargetPoint = target;
}

void CameraController::LookFromSeat(float seconds) {
    const Transform& seat = *Vehicle->FirstPersonCameraPos;
    const float turned = TargetManualRotationAngle - seat.EulerAngles().y;
    const Quaternion wanted =
        _cameraRotatedManually ? Quaternion::Euler({TargetVerticalRotation, turned, 0}) : Quaternion();
    fromSeat = Quaternion::Slerp(fromSeat, wanted, seconds * 10);
    CameraViewTransform->SetPosition(seat.Position());
    CameraViewTransform->SetRotation(seat.Rotation() * fromSeat);
}

}  // namespace game::Trundor
