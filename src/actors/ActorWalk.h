#pragma once

#include "engine/Forward.h"
#include "engine/math/Vector.h"

namespace game {

class CombatActorBase;
class IActorTarget;

// How an actor gets about on its feet: what it can reach, how it finds past others, and whether it stands on the
// ground. The agent itself is reached through ActorNavMeshAgent.
class ActorWalk {
public:
    explicit ActorWalk(CombatActorBase& actor) : _actor(actor) {}
    ActorWalk(const ActorWalk&) = delete;

    void Tick();                         // at the start of each frame
    void GoToTarget();                   // one step of the way to the current target, which may be chosen anew
    void StepAside();                    // from others, on its way
    void CheckAnimators(Vector3 point);  // runs, or stands where no way leads to the point
    float GetMaxDistanceToTarget(const IActorTarget& target) const;  // at arm's length
    bool CanReachTarget(Vector3 point) const;
    bool CanReachTarget(Vector3 point, Vector3& lastPathPoint) const;
    void CheckGrounded() { groundIsOld = true; }  // it looks when somebody asks
    bool IsGrounded();
    // Of this frame, also when something has just stopped it.
    Vector3 Velocity() const { return walkVelocity; }
    void PlaceAgent();  // where the actor stands

private:
    void ShowMotion();
    void SoundSteps() const;
    bool FitsBeside(const Transform& target) const;
    bool TouchesGround() const;

    CombatActorBase& _actor;
    Vector3 walkVelocity, before;  // and its place in the last frame, where another device moves it
    bool isGrounded = false, groundIsOld = false;
    float detourSide = 0;  // 1 and -1: goes round others with them on its left or right
    float barred = 0;      // seconds for which it has got nowhere on that side
};

}  // namespace game
