#include "actors/behaviour/Locomotion.h"

#include <algorithm>

#include "actors/ActorAnimator.h"
#include "actors/ActorInterfaces.h"
#include "actors/ActorNavMeshAgent.h"

namespace game {

void Locomotion::Initialize(ActorNavMeshAgent& agent, ActorAnimator* animator, ITransformInterface& transform) {
    _actorNavMeshAgent = &agent;
    _actorAnimator = animator;
    _transform = &transform;
    _hasSpeedHash = animator && (animator->HasParameter("LocoSpeed") || animator->HasParameter("Blend"));
}

void Locomotion::SetHashes(AnimatorName locomotion, AnimatorName locoSpeed) {
    LocomotionHash = locomotion;
    LocoSpeedHash = locoSpeed;
}

void Locomotion::UpdateAnimatorLocomotion() {
    const float speed = GetBotSpeed();
    if (speed == _lastSpeed) return;
    if (_hasSpeedHash) {
        const float part = _maxSpeed > 0 ? std::min(speed / _maxSpeed, 1.0f) : speed > 0 ? 1 : 0;
        _actorAnimator->SetFloat(LocoSpeedHash, part > 0.05f ? part : 0);
    }
    _lastSpeed = speed;
}

float Locomotion::RotateToVelocity() {
    const Vector3 velocity = _actorNavMeshAgent->GetAgentVelocity();
    if (velocity.SqrLength() > 0.1f) _transform->SetRotation(Quaternion::LookRotation(velocity.WithY(0)));
    return velocity.Length();
}

bool Locomotion::CanReachTarget(Vector3 target, Vector3 from) { return Navigation().HasPath(from, target); }

float Locomotion::GetBotSpeed() const { return _actorNavMeshAgent->GetAgentVelocityMagnitude(); }

}  // namespace game
