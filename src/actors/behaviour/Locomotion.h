#pragma once

#include "engine/anim/AnimatorName.h"
#include "engine/math/Vector.h"

namespace game {

class ActorAnimator;
class ActorNavMeshAgent;
class ITransformInterface;

// Ties a walker's navigation agent to its animator and body: the speed goes to the animator, the body turns where it
// goes. Base of the states that walk, also a part of other walkers.
class Locomotion {
public:
    // The animator may be missing.
    void Initialize(ActorNavMeshAgent& agent, ActorAnimator* animator, ITransformInterface& transform);
    void SetMaxSpeed(float speed) { _maxSpeed = speed; }
    void SetHashes(AnimatorName locomotion, AnimatorName locoSpeed);

    void UpdateAnimatorLocomotion();
    float RotateToVelocity();  // answers the speed
    // Also true when the way only leads near it.
    static bool CanReachTarget(Vector3 target, Vector3 from);
    float GetBotSpeed() const;

protected:
    ActorNavMeshAgent* _actorNavMeshAgent = nullptr;  // these live as long as the walker
    ActorAnimator* _actorAnimator = nullptr;
    ITransformInterface* _transform = nullptr;
    float _lastSpeed = 0;
    float _maxSpeed = 0;  // metres a second that count as full speed; 0: any speed does
    AnimatorName LocomotionHash = "Locomotion", LocoSpeedHash = "LocoSpeed";
    bool _hasSpeedHash = false;
};

}  // namespace game
