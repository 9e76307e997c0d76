#include "actors/behaviour/OnFireActorBehaviour.h"

#include "actors/ActorAnimator.h"
#include "actors/CombatActorBase.h"
#include "actors/behaviour/LocomotionStates.h"

namespace game {

OnFireActorBehaviour::OnFireActorBehaviour(CombatActorBase& actor)
    : CivilianActorBehaviour(actor), _humanoid(actor.Ragdoll()) {
    if (_humanoid) _stateMachine.GetState<ActorReachTargetState>()->SetHashes("OnFire", "Blend");
}

void OnFireActorBehaviour::Enter() {
    CivilianActorBehaviour::Enter();
    if (!_humanoid) _actor.ActorAnimator->SetAnimatorSpeed(1.8f);
}

void OnFireActorBehaviour::Tick() {
    // Another fire on the actor may have gone out, and have hidden the flames.
    if (_actor.CurrentBehaviorType() == ActorBehaviorType::OnFire) _actor.fire.EnableFireEffect();
    if (_actor.anim && _actor.anim->CurrentState().Is("Sitting Idle")) _actor.SetAnimatorTrigger("loco");
    CivilianActorBehaviour::Tick();
}

void OnFireActorBehaviour::Exit() {
    if (!_humanoid) _actor.ActorAnimator->SetAnimatorSpeed(1);
    CivilianActorBehaviour::Exit();
}

void OnFireActorBehaviour::GoToTargetPoint() {
    StopRoutines();
    ReachTarget([this] { GetRandomPoint(); }, [this] { GetRandomPoint(); });
}

Routine OnFireActorBehaviour::GetNewRandomPoint() {
    return Search([this] { return _actor.transform.Position(); }, 20, 0.2f, 0.5f);
}

}  // namespace game
