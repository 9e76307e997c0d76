#include "actors/behaviour/GangMemberActorBehaviour.h"

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorBase.h"
#include "actors/behaviour/DefaultActorBehaviour.h"
#include "actors/behaviour/LocomotionStates.h"
#include "engine/base/World.h"
#include "player/LocalPlayer.h"

namespace game {

GangMemberActorBehaviour::GangMemberActorBehaviour(CombatActorBase& actor) : _actor(actor) {
    _stateMachine.Add(std::make_unique<ActorIdleState>(actor));
    _stateMachine.Add(std::make_unique<ActorFollowTargetState>(actor));
    _stateMachine.Add(actor.MakeHunting());
}

void GangMemberActorBehaviour::Enter() {
    _actor.ActorNavMeshAgent->EnableAgent();
    CheckCurrentState();
}

void GangMemberActorBehaviour::Tick() {
    _stateMachine.Tick();
    if (Time().RealNow() - _lastCheckTime > _checkTime) CheckCurrentState();
}

void GangMemberActorBehaviour::CheckCurrentState() {
    _lastCheckTime = Time().RealNow();
    if (HasTargetInRadius()) {
        if (!IsIn<DefaultActorBehaviour>()) _stateMachine.Enter<DefaultActorBehaviour>();
        return;
    }
    if (IsIn<DefaultActorBehaviour>()) {  // the last enemy may have gone in the middle of the fight
        _actor.StopFighting();
        _actor.SetIdle();
    }
    if (ShouldFollowPlayer()) {
        if (!IsIn<ActorFollowTargetState>()) FollowPlayer();
    } else if (!IsIn<ActorIdleState>()) {
        _stateMachine.Enter<ActorIdleState>();
    }
}

bool GangMemberActorBehaviour::HasTargetInRadius() const {
    const Transform* target = _actor.GetTarget();
    return target &&
           Vector3::Distance(target->Position(), _actor.transform.Position()) < _defaultRadius + _actor.currentSize / 2;
}

bool GangMemberActorBehaviour::ShouldFollowPlayer() const {
    LocalPlayer* player = LocalPlayer::Instance();
    return player && Vector3::Distance(ActorFollowTargetState::PlaceOf(*player).Position(),
                                       _actor.transform.Position()) > _maxOffsetFromPlayer + _actor.currentSize / 2;
}

void GangMemberActorBehaviour::FollowPlayer() {
    ActorFollowTargetState::Payload payload;
    payload.BotTarget = LocalPlayer::Instance();
    payload.OnReached = payload.OnFailed = [this] { _stateMachine.Enter<ActorIdleState>(); };
    payload.AdditionalOffset = _offsetFromPlayer;
    _stateMachine.Enter<ActorFollowTargetState>(payload);
}

void GangMemberActorBehaviour::Exit() {
    _stateMachine.Exit();
    _actor.ActorNavMeshAgent->ResetPath();
    _actor.ActorNavMeshAgent->SetStopped(true);
    _actor.ActorAnimator->SetTrigger(AnimatorName::Hash("Idle"));
}

}  // namespace game
