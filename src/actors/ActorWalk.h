#pragma once

#include "engine/Forward.h"
#include "engine/math/Vector.h"

namespace game {

class CombatActorBase;
class IActorTarget;

// Moves an actor on its feet: finds what it can reach, leads it past other actors, and tells whether it stands on the
// ground. The navigation agent itself is used through ActorNavMeshAgent.
class ActorWalk {
public:
    explicit ActorWalk(CombatActorBase& actor) : _actor(actor) {}
    ActorWalk(const ActorWalk&) = delete;

    void Tick();                         // called at the start of each frame
    void GoToTarget();                   // a step towards the current target; may choose another one
    void StepAside();                    // keeps away from other actors on the way
    void CheckAnimators(Vector3 point);  // runs, or stands if no way leads to the point
    float GetMaxDistanceToTarget(const IActorTarget& target) const;  // metres at which the actor can strike the target
    bool CanReachTarget(Vector3 point) const;
    bool CanReachTarget(Vector3 point, Vector3& lastPathPoint) const;
    bool FitsBeside(const Transform& target) const;  // not under a low ceiling
    void CheckGrounded() { groundIsOld = true; }     // makes the next call of IsGrounded look again
    bool IsGrounded();
    // Velocity in this frame, even if the actor has been stopped since.
    Vector3 Velocity() const { return walkVelocity; }
    void PlaceAgent();  // moves the agent to the actor's position

private:
    void ShowMotion();
    void SoundSteps() const;
    bool TouchesGround() const;

    CombatActorBase& _actor;
    Vector3 walkVelocity, before;  // `before`: the position in the last frame
    bool isGrounded = false, groundIsOld = false;
    float detourSide = 0;  // 1 or -1 while the actor goes round others, with them on its left or right; 0 otherwise
    float barred = 0;      // seconds without progress on that side
};

}  // namespace game
