#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/ParticleSystem.h"
#include "scene/SplinePath.h"

namespace game {

class TheTrain_TrainOnlineSync;

// The train of a map: an engine and a platform car that run round a closed track, towards smaller distances. Offline it
// runs by itself; in a room the host drives it and all devices show it in the same place.
class TheTrain_Train : public Singleton<TheTrain_Train> {
public:
    static constexpr float DefaultPathPosition = 395;  // metres along the track at which the train stands at first

    float _moveSpeed = 1;             // metres a second
    float _wheelRotationSpeed = 150;  // degrees a second at that speed
    float _mobsKickForce = 100;
    Ref<SplinePath> _path;
    Ref<Transform> _platform;
    std::vector<Ref<Transform>> _wheels;
    Ref<ParticleSystem> _smokeEffect, _fireEffect;
    Ref<AudioSource> _startSound, _engineSound, _stopSound;
    float _accelerationTime = 3, _decelerationTime = 3;  // seconds

    void StartMove();
    void StopMove();
    bool UsesOnlineSync() const;
    bool IsMoveCommandActive() const;

    float MoveSpeed() const { return _moveSpeed; }
    float CurrentSpeed() const { return _currentSpeed; }
    float CurrentSpeedNormalized() const;  // 0 to 1
    float PathLength() const { return _path ? _path->line.Length() : 0; }
    float CurrentPathPosition() const { return _lastPositionOnPath; }
    TheTrain_TrainOnlineSync* OnlineSync() const;

    // Places engine and platform car. They carry whatever stands on them, and push what is in their way.
    void ApplyMovementAtPathPosition(float pathPosition);

    // --- Movement in a room ---
    float WrapPathDistance(float distance) const;
    float UpdateOnlineSpeed(float currentSpeed, bool shouldMove, float deltaTime) const;
    float MoveOnlineTrain(float pathPosition, float currentSpeed, float deltaTime) const;
    void SetOnlineRuntimeState(float pathPosition, float currentSpeed);
    void SetMovementVisualState(bool moving, bool playTransitionSound);  // smoke, fire and sounds

    void Start() override;
    void Update() override;

private:
    void UpdateSpeed(float seconds);
    void MoveAlong(float seconds);
    Pose EngineAt(float pathPosition) const;
    Pose PlatformAt(float pathPosition) const;
    static void Place(Transform& car, const Pose& now, const Pose& next);

    bool _isMoving = false, _isAccelerating = false, _isDecelerating = false;
    float _currentSpeed = 0, _speedTransitionTimer = 0, _lastPositionOnPath = DefaultPathPosition;
};

}  // namespace game
