#include "vehicles/control/CameraControllerBase.h"

#include <algorithm>

#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "engine/data/Preferences.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "vehicles/control/UserInput.h"
#include "vehicles/kit/Car.h"
#include "vehicles/kit/Trailer.h"
#include "world/BuildingComponent.h"

namespace game::Trundor {

// --- Views ---

void CameraPreset::Init() {
    const auto take = [](Ref<Transform>& marker) {
        const Pose pose{marker->LocalPosition(), marker->LocalRotation()};
        Destroy(marker->gameObject);
        return pose;
    };
    if (MinCameraLocalPosition) minPose = take(MinCameraLocalPosition);
    maxPose = MaxCameraLocalPosition ? take(MaxCameraLocalPosition) : minPose;
}

Vector3 CameraPreset::GetLocalPosition(float size) const {
    return Vector3::Lerp(minPose.position, maxPose.position,
                         Math::InverseLerp(MinTargetVehicleSize, MaxTargetVehicleSize, size));
}

Quaternion CameraPreset::GetLocalRotation(float size) const {
    return Quaternion::Slerp(minPose.rotation, maxPose.rotation,
                             Math::InverseLerp(MinTargetVehicleSize, MaxTargetVehicleSize, size));
}

void CameraControllerBase::Wake() {
    for (CameraPreset& preset : CameraPresets) preset.Init();
    ActivePresetIndex = 0;
    UpdateActiveCamera(true);
}

CameraPreset& CameraControllerBase::ActivePreset() {
    CameraPreset& chosen = CameraPresets[ActivePresetIndex];
    return chosen.FirstPerson && Vehicle && !Vehicle->FirstPersonCameraPos ? CameraPresets.front() : chosen;
}

float CameraControllerBase::SizeToSee() const {
    if (!Car) return Vehicle ? Vehicle->Size : 0;
    return Car->Size + Car->sizeOffset + (Car->ConnectedTrailer ? Car->ConnectedTrailer->Size : 0);
}

void CameraControllerBase::UpdateActiveCamera(bool fastCameraRotation) {
    if (CameraPresets.empty()) return;
    SqrMinDistance = ActivePreset().MinDistanceForRotation * ActivePreset().MinDistanceForRotation;
    if (!fastCameraRotation) return;
    if (ActivePreset().EnableRotation) {
        LookAhead();
        TargetVerticalRotation = 0;
        VerticalRotation->SetLocalRotation({});
    }
    CameraViewTransform->SetLocalPosition(ActivePreset().GetLocalPosition(SizeToSee()));
    CameraViewTransform->SetLocalRotation(ActivePreset().GetLocalRotation(SizeToSee()));
    LocalCameraPos = CameraViewTransform->LocalPosition();
    RayDistance = LocalCameraPos.Length();
}

void CameraControllerBase::LookAhead() {
    const Vector3 ahead = Vehicle ? Vehicle->transform.Forward().WithY(0) : Vector3();
    TargetHorizontalRotation = ahead == Vector3::Zero ? Quaternion() : Quaternion::LookRotation(ahead);
    HorizontalRotation->SetRotation(TargetHorizontalRotation);
}

void CameraControllerBase::SetNextCamera() {
    const auto shown = [this] { return int(&ActivePreset() - CameraPresets.data()); };
    ActivePresetIndex = (shown() + 1) % int(CameraPresets.size());
    ActivePresetIndex = shown();  // leaves out the view from the seat where there is none
    Preferences().SetInt(PresetKey(), ActivePresetIndex);
    SoftMoveCamera();
}

void CameraControllerBase::SoftMoveCamera() {
    UpdateActiveCamera(false);
    StopRoutine(SoftMoveCameraCoroutine);
    SoftMoveCameraCoroutine = StartRoutine(MoveSoftly());
}

Routine CameraControllerBase::MoveSoftly() {
    const float size = SizeToSee() - (Car ? Car->sizeOffset : 0);
    const Vector3 place = ActivePreset().GetLocalPosition(size);
    const Quaternion rotation = ActivePreset().GetLocalRotation(size);
    Transform& view = *CameraViewTransform;
    while (view.LocalPosition() != place || Quaternion::Dot(view.LocalRotation(), rotation) < 0.999999f) {
        const float step = Time().Delta() * ChangeCameraSpeed;
        view.SetLocalPosition(Vector3::Lerp(view.LocalPosition(), place, step));
        view.SetLocalRotation(Quaternion::Slerp(view.LocalRotation(), rotation, step));
        LocalCameraPos = view.LocalPosition();
        RayDistance = LocalCameraPos.Length() + DistanceToObstacle;
        OnSoftMove();
        co_await EndOfFrame();
    }
    RayDistance = LocalCameraPos.Length();
    SoftMoveCameraCoroutine = {};
}

// --- Binding ---

bool CameraControllerBase::Initialize(VehicleController* vehicle) {
    if (Car) Car->OnConnectTrailer.RemoveAll(*this);
    InitializePlayer::Initialize(vehicle);
    if (Car) Car->OnConnectTrailer.Add(*this, &CameraControllerBase::SoftMoveCamera);
    return IsInitialized;
}

void CameraControllerBase::Start() {
    InitializePlayer::Start();
    StartRoutine(WaitForVehicle());
}

Routine CameraControllerBase::WaitForVehicle() {
    while (!Vehicle) co_await NextFrame();
    PrevTargetPoint = TargetPoint();
    transform.SetPosition(PrevTargetPoint);
    transform.SetRotation({});
    LookAhead();
    VerticalRotation->SetLocalRotation({});
    Vehicle->ResetVehicleAction.Add(*this, &CameraControllerBase::OnResetCar);
    while (!Car || !Car->CarControl) co_await NextFrame();
    UserControl = Ref<UserInput>(GetComponentInParent<UserInput>());
    if (UserControl) UserControl->OnChangeViewAction.Add(*this, &CameraControllerBase::SetNextCamera);
    ActivePresetIndex = Preferences().GetInt(PresetKey(), 0);
    if (ActivePresetIndex < 0 || ActivePresetIndex >= int(CameraPresets.size())) ActivePresetIndex = 0;
    UpdateActiveCamera(true);
    OnReady();
}

std::string CameraControllerBase::PresetKey() const { return "CameraIndex" + std::to_string(PlayerIndex); }

void CameraControllerBase::OnDestroy() {
    if (UserControl) UserControl->OnChangeViewAction.RemoveAll(*this);
    if (Car) Car->OnConnectTrailer.RemoveAll(*this);
    if (Vehicle) Vehicle->ResetVehicleAction.RemoveAll(*this);
}

void CameraControllerBase::OnResetCar() {
    transform.SetPosition(TargetPoint());
    if (ActivePreset().EnableRotation) UpdateActiveCamera(true);
}

// --- Following ---

Vector3 CameraControllerBase::FindTargetPoint() const {
    if (!Vehicle || !Vehicle->RB) return transform.Position();
    Vector3 point = Vehicle->transform.TransformPoint(Vehicle->Bounds.center);
    const CameraPreset& preset = CameraPresets[ActivePresetIndex];
    if (preset.EnableVelocityOffset) point += Vehicle->RB->Velocity() * preset.VelocityMultiplier;
    return point;
}

Vector3 CameraControllerBase::TargetPoint() {
    if (std::exchange(CurrentFrame, Time().Frame()) != Time().Frame()) _TargetPoint = FindTargetPoint();
    return _TargetPoint;
}

// Of all movable things, only parts of buildings hide the vehicle. Others may be its load, and parts that are glued to
// a vehicle can't be grabbed any more.
static bool HidesVehicle(const RaycastHit& hit) {
    const auto* part = hit.collider->GetComponentInParent<BuildingComponent>();
    return hit.collider->Layer() != Layer::GravyGunObject || (part && part->interactableGravyObject);
}

bool CameraControllerBase::CheckObstacles() {
    const Vector3 here = transform.Position(), way = CameraViewTransform->Position() - here;
    std::vector<RaycastHit> hits;
    if (way != Vector3::Zero)
        hits = Physics().RaycastAll({here, way.Normalized()}, RayDistance, ObstacleMask, Triggers::Ignore);
    const auto wall = std::ranges::find_if(hits, HidesVehicle);
    if (wall != hits.end())
        CameraViewTransform->SetPosition(Vector3::MoveTowards(wall->point, here, DistanceToObstacle));
    else
        CameraViewTransform->SetLocalPosition(LocalCameraPos);
    return wall != hits.end();
}

float CameraControllerBase::VehicleSpeed() const { return Vehicle ? Vehicle->CurrentSpeed : 0; }

void CameraControllerBase::UpdateFieldOfView() {
    const CameraPreset& preset = ActivePreset();
    const float boost = Car && Car->InBoost ? Car->CurrentAcceleration : 0;
    const float wanted = Math::Lerp(preset.StandardFOV, preset.BoostFOV, boost);
    MainCamera->fieldOfView = Math::Lerp(MainCamera->fieldOfView, wanted, preset.ChangeFovSpeed * Time().Delta());
}

void CameraControllerBase::UpdateEffects() {
    const float speed = VehicleSpeed();
    if (SpeedWindSource) {
        const float wind = Math::InverseLerp(WindSoundStartSpeed, WindSoundMaxSpeed, speed);
        if (wind > 0 && !SpeedWindSource->IsPlaying()) SpeedWindSource->Play();
        SpeedWindSource->volume = wind;
        SpeedWindSource->pitch = Math::Lerp(WindSoundStartPitch, WindSoundMaxPitch, wind);
    }
    const CameraPreset& preset = ActivePreset();
    if (!preset.EnableShake) {
        CameraShakeTransform->SetLocalPosition({});
        return;
    }
    float strength = Math::InverseLerp(preset.MinSpeedForStartShake, preset.MaxSpeedForMaxShake, speed);
    if (speed < preset.MinSpeedForStartShake) {
        TargetShakeCameraPos = {};
        strength = 1;
    } else if (CameraShakeTransform->LocalPosition() == TargetShakeCameraPos) {
        const Vector2 radius = preset.ShakeCameraRadius * strength;
        TargetShakeCameraPos = {Random().Range(-radius.x, radius.x), Random().Range(-radius.y, radius.y), 0};
    }
    CameraShakeTransform->SetLocalPosition(Vector3::MoveTowards(
        CameraShakeTransform->LocalPosition(), TargetShakeCameraPos, strength * preset.ShakeSpeed * Time().Delta()));
}

}  // namespace game::Trundor
