#include "vehicles/train/TheTrain_Train.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "vehicles/train/TheTrain_TrainOnlineSync.h"

namespace game {

TheTrain_TrainOnlineSync* TheTrain_Train::OnlineSync() const { return GetComponent<TheTrain_TrainOnlineSync>(); }

bool TheTrain_Train::UsesOnlineSync() const {
    const TheTrain_TrainOnlineSync* sync = OnlineSync();
    return sync && sync->IsActive();
}

bool TheTrain_Train::IsMoveCommandActive() const {
    return UsesOnlineSync() ? OnlineSync()->IsMoveCommandActive() : _isMoving;
}

float TheTrain_Train::CurrentSpeedNormalized() const {
    return _moveSpeed <= 0 ? 0 : Math::Clamp01(_currentSpeed / _moveSpeed);
}

void TheTrain_Train::Start() {
    SetMovementVisualState(false, false);
    if (UsesOnlineSync())
        OnlineSync()->InitializeOnlineState();
    else
        ApplyMovementAtPathPosition(_lastPositionOnPath);
}

void TheTrain_Train::Update() {
    const float seconds = Time().Delta();
    if (UsesOnlineSync()) {
        OnlineSync()->Tick();
    } else {
        UpdateSpeed(seconds);
        MoveAlong(seconds);
    }
    for (const Ref<Transform>& wheel : _wheels)
        if (wheel) wheel->Rotate({_wheelRotationSpeed * CurrentSpeedNormalized() * seconds, 0, 0});
}

void TheTrain_Train::ApplyMovementAtPathPosition(float pathPosition) {
    if (!_path) return;
    const float next = WrapPathDistance(pathPosition - _currentSpeed * Time().PhysicsStep());
    Place(transform, EngineAt(pathPosition), EngineAt(next));
    if (_platform) Place(*_platform, PlatformAt(pathPosition), PlatformAt(next));
}

Pose TheTrain_Train::EngineAt(float pathPosition) const {
    const Pose place = _path->line.At(pathPosition);
    return {_path->transform.TransformPoint(place.position), place.rotation * Quaternion::Euler(0, 180, 0)};
}

Pose TheTrain_Train::PlatformAt(float pathPosition) const {
    constexpr float coupled = 17;  // metres from the middle of the engine to that of the platform car
    const Vector3 place = EngineAt(WrapPathDistance(pathPosition + coupled)).position;
    return {place, Quaternion::LookRotation(EngineAt(pathPosition).position - place)};
}

// Places a car, and tells physics where the car will be after the next step. Otherwise it would slide away under its
// load, and pass through things on the rails.
void TheTrain_Train::Place(Transform& car, const Pose& now, const Pose& next) {
    car.SetPose(now.position, now.rotation);
    auto* body = car.gameObject.GetComponent<Body>();
    if (!body) return;
    const float step = Time().PhysicsStep();
    const float turn = Math::DeltaAngle(now.rotation.EulerAngles().y, next.rotation.EulerAngles().y);
    body->SetCarryingVelocity((next.position - now.position) / step, Vector3::Up * (turn / RadiansToDegrees / step));
}

// --- Offline ---

void TheTrain_Train::StartMove() {
    if (UsesOnlineSync()) return OnlineSync()->RequestMovementState(true);
    if (_isMoving) return;
    _isMoving = _isAccelerating = true;
    _isDecelerating = false;
    _speedTransitionTimer = 0;
    SetMovementVisualState(true, true);
}

void TheTrain_Train::StopMove() {
    if (UsesOnlineSync()) return OnlineSync()->RequestMovementState(false);
    if (!_isMoving) return;
    _isMoving = _isAccelerating = false;
    _isDecelerating = true;
    _speedTransitionTimer = 0;
    SetMovementVisualState(false, true);
}

// Speeding up and slowing down always take their whole time, even if the other had not ended.
void TheTrain_Train::UpdateSpeed(float seconds) {
    if (!_isAccelerating && !_isDecelerating) return;
    _speedTransitionTimer += seconds;
    const float time = _isAccelerating ? _accelerationTime : _decelerationTime;
    const float part = time > 0 ? Math::Clamp01(_speedTransitionTimer / time) : 1;
    _currentSpeed = _moveSpeed * (_isAccelerating ? part : 1 - part);
    if (part >= 1) _isAccelerating = _isDecelerating = false;
}

void TheTrain_Train::MoveAlong(float seconds) {
    ApplyMovementAtPathPosition(_lastPositionOnPath);
    _lastPositionOnPath -= _currentSpeed * seconds;
    if (_lastPositionOnPath < 0) _lastPositionOnPath = PathLength();
}

// --- In a room ---

float TheTrain_Train::WrapPathDistance(float distance) const {
    return PathLength() > 0 ? Math::Repeat(distance, PathLength()) : distance;
}

float TheTrain_Train::UpdateOnlineSpeed(float currentSpeed, bool shouldMove, float deltaTime) const {
    if (deltaTime <= 0) return std::clamp(currentSpeed, 0.0f, _moveSpeed);
    const float time = std::max(shouldMove ? _accelerationTime : _decelerationTime, 0.0001f);
    return Math::MoveTowards(currentSpeed, shouldMove ? _moveSpeed : 0, _moveSpeed / time * deltaTime);
}

float TheTrain_Train::MoveOnlineTrain(float pathPosition, float currentSpeed, float deltaTime) const {
    return WrapPathDistance(pathPosition - currentSpeed * std::max(deltaTime, 0.0f));
}

void TheTrain_Train::SetOnlineRuntimeState(float pathPosition, float currentSpeed) {
    _lastPositionOnPath = WrapPathDistance(pathPosition);
    _currentSpeed = std::clamp(currentSpeed, 0.0f, _moveSpeed);
}

void TheTrain_Train::SetMovementVisualState(bool moving, bool playTransitionSound) {
    for (const auto& effect : {_smokeEffect, _fireEffect}) {
        if (!effect || effect->IsPlaying() == moving) continue;
        moving ? effect->Play() : effect->Stop();
    }
    const auto play = [](const Ref<AudioSource>& sound) {
        if (sound) sound->Play();
    };
    const auto stop = [](const Ref<AudioSource>& sound) {
        if (sound && sound->IsPlaying()) sound->Stop();
    };
    if (moving) {
        if (playTransitionSound) play(_startSound);
        if (_engineSound && !_engineSound->IsPlaying()) _engineSound->Play();
    } else {
        stop(_startSound);
        stop(_engineSound);
        if (playTransitionSound) play(_stopSound);
    }
}

}  // namespace game
