#include "actors/behaviour/LocomotionStates.h"

#include <algorithm>

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorBase.h"
#include "engine/base/World.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "world/CarKamikadze.h"

namespace game {

ActorLocomotionState::ActorLocomotionState(CombatActorBase& actor) : Bot(actor) {
    Initialize(*actor.ActorNavMeshAgent, actor.ActorAnimator.Get(), actor);
    SetHashes("loco", "Blend");
    if (NavAgent* agent = actor.ActorNavMeshAgent->Agent()) SetMaxSpeed(agent->speed);
}

void ActorLocomotionState::KeepStepping() {
    _actorNavMeshAgent->SetStopped(Bot.roped);  // an actor that is tied goes on once it is free
    if (_actorAnimator && Bot.IsInState({"mixamo_com_idle"})) _actorAnimator->SetTrigger(LocomotionHash.hash);
}

// --- Standing ---

void ActorIdleState::Enter() {
    _actorNavMeshAgent->SetStopped(true);
    _actorNavMeshAgent->ResetPath();
    _actorNavMeshAgent->SetVelocity({});
    _lastSpeed = -1;  // makes the update below set the speed, as the animator still has that of the last state
    UpdateAnimatorLocomotion();
    _lastSpeed = GetBotSpeed();
}

// --- Walking to a point ---

ActorReachTargetState::ActorReachTargetState(CombatActorBase& actor) : ActorLocomotionState(actor) {
    const NavAgent* agent = actor.ActorNavMeshAgent->Agent();
    // The agent stops slightly before its goal, so a distance of 0 would never be reached.
    _stoppingDistance = agent ? std::max(agent->stoppingDistance, 0.1f) : 1.2f;
}

void ActorReachTargetState::Enter(const Payload& payload) {
    _payload = std::make_shared<Payload>(payload);
    _actorNavMeshAgent->SetStopped(false);
    _actorNavMeshAgent->ResetPath();
    _actorNavMeshAgent->SetDestination(payload.TargetPosition);
    if (_actorAnimator) {
        _actorAnimator->SetTrigger(LocomotionHash.hash);
        _actorAnimator->SetFloat(LocoSpeedHash, GetBotSpeed());
    }
    _lastSpeed = GetBotSpeed();
}

void ActorReachTargetState::Tick() {
    const NavAgent* agent = _actorNavMeshAgent->Agent();
    if (!_payload || !agent) return;
    if (!agent->IsPathPending() && agent->RemainingDistance() <= _stoppingDistance) {
        const auto payload = _payload;  // keeps the payload alive, as the call may leave this state
        if (payload->OnReached)
            payload->OnReached();
        else if (payload->OnFailed)
            payload->OnFailed();
        return;
    }
    KeepStepping();
    RotateToVelocity();
    UpdateAnimatorLocomotion();
}

void ActorReachTargetState::Exit() {
    _actorNavMeshAgent->ResetPath();
    _payload.reset();
}

// --- Following a target ---

Transform& ActorFollowTargetState::PlaceOf(IActorTarget& target) {
    Transform& body = target.TargetTransform();
    if (&target != LocalPlayer::Instance()) return body;
    Transform& place = ViewController::PlayerOrVehicle();
    return place.GetComponent<CarKamikadze>() ? body : place;  // its driver stands where he got in
}

Vector3 ActorFollowTargetState::StandPoint() const {
    IActorTarget& target = *_payload->BotTarget;
    const Vector3 place = PlaceOf(target).Position();
    const Vector3 way = (place - Bot.transform.Position()).Normalized();
    return place - way * (Bot.walk.GetMaxDistanceToTarget(target) + _payload->AdditionalOffset);
}

bool ActorFollowTargetState::HasFailed() const {
    return !_payload->BotTarget || !Bot.walk.FitsBeside(PlaceOf(*_payload->BotTarget)) ||
           !CanReachTarget(StandPoint(), Bot.transform.Position());
}

void ActorFollowTargetState::Fail() const {
    if (const auto payload = _payload; payload->OnFailed) payload->OnFailed();
}

void ActorFollowTargetState::Enter(const Payload& payload) {
    _payload = std::make_shared<Payload>(payload);
    if (HasFailed()) return Fail();
    _actorNavMeshAgent->SetStopped(false);
    _actorNavMeshAgent->SetDestination(StandPoint());
    if (_actorAnimator) {
        _actorAnimator->SetTrigger("loco");
        _actorAnimator->SetFloat(LocoSpeedHash, GetBotSpeed());
    }
    _checkTargetPositionStart = Time().RealNow();
    _lastSpeed = GetBotSpeed();
}

void ActorFollowTargetState::Tick() {
    if (!_payload) return;
    if (Time().RealNow() - _checkTargetPositionStart >= _checkTargetPositionTimer) {
        _checkTargetPositionStart = Time().RealNow();
        if (HasFailed()) return Fail();
        _actorNavMeshAgent->SetDestination(StandPoint());
    }
    Bot.walk.StepAside();
    KeepStepping();
    const float speed = RotateToVelocity();
    UpdateAnimatorLocomotion();
    if (!_payload->BotTarget) return Fail();
    IActorTarget& target = *_payload->BotTarget;
    const Vector3 way = PlaceOf(target).Position() - Bot.transform.Position();
    if (speed <= 0.05f) Bot.SetRotation(Quaternion::LookRotation(way.WithY(0)));
    if (way.Length() <= Bot.walk.GetMaxDistanceToTarget(target) + 0.1f)
        if (const auto payload = _payload; payload->OnReached) payload->OnReached();
}

void ActorFollowTargetState::Exit() {
    _actorNavMeshAgent->ResetPath();
    _payload.reset();
}

}  // namespace game
