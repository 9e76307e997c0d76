#pragma once

#include "engine/anim/AnimatorName.h"
#include "engine/math/Vector.h"

namespace game {

class ActorAnimator;
class ActorNavMeshAgent;
class ITransformInterface;

// Connects a walker's navigation agent to its animator and body: the animator gets the speed, and the body turns in the
// direction of the walk. Base of the states that walk, and a member of other walkers.
class Locomotion {
public:
    // `animator` may be null.
    void Initialize(ActorNavMeshAgent& agent, ActorAnimator* animator, ITransformInterface& transform);
    void SetMaxSpeed(float speed) { _maxSpeed = speed; }
    void SetHashes(AnimatorName locomotion, AnimatorName locoSpeed);

    void UpdateAnimatorLocomotion();
    float RotateToVelocity();  // returns the speed in metres a second
    // True also if the way only leads near the target.
    static bool CanReachTarget(Vector3 target, Vector3 from);
    float GetBotSpeed() const;

protected:
    ActorNavMeshAgent* _actorNavMeshAgent = nullptr;  // these pointers are valid as long as the walker
    ActorAnimator* _actorAnimator = nullptr;
    ITransformInterface* _transform = nullptr;
    float _lastSpeed = 0;
    float _maxSpeed = 0;  // metres a second that count as full speed; 0: any speed does
    AnimatorName LocomotionHash = "Locomotion", LocoSpeedHash = "LocoSpeed";
    bool _hasSpeedHash = false;
};

}  // namespace game
