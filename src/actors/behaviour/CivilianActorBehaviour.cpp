#include "actors/behaviour/CivilianActorBehaviour.h"

#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorBase.h"
#include "actors/behaviour/LocomotionStates.h"
#include "core/Extentions.h"
#include "engine/base/World.h"
#include "scene/Map.h"

namespace game {

CivilianActorBehaviour::CivilianActorBehaviour(CombatActorBase& actor) : _actor(actor) {
    _stateMachine.Add(std::make_unique<ActorIdleState>(actor));
    _stateMachine.Add(std::make_unique<ActorReachTargetState>(actor));
}

void CivilianActorBehaviour::Enter() {
    _gotPoint = false;
    _actor.ActorNavMeshAgent->EnableAgent();
    _stateMachine.Enter<ActorIdleState>();
    GetRandomPoint();
}

void CivilianActorBehaviour::Tick() {
    _stateMachine.Tick();
    if (!_gotPoint) return;
    _gotPoint = false;
    GoToTargetPoint();
}

void CivilianActorBehaviour::GoToTargetPoint() {
    StopRoutines();
    const float pause = Random().Range(0.5f, 2.0f);
    ReachTarget([=, this] { Rest(pause); }, [this] { Rest(0.2f); });
}

void CivilianActorBehaviour::ReachTarget(std::function<void()> onReached, std::function<void()> onFailed) {
    ActorReachTargetState::Payload payload;
    payload.TargetPosition = _targetPoint;
    payload.OnReached = std::move(onReached);
    payload.OnFailed = std::move(onFailed);
    _stateMachine.Enter<ActorReachTargetState>(payload);
}

void CivilianActorBehaviour::Rest(float seconds) { _idleCoroutine = _actor.StartCoroutine(StayIdle(seconds)); }

Routine CivilianActorBehaviour::StayIdle(float seconds) {
    _gotPoint = false;
    _stateMachine.Enter<ActorIdleState>();
    co_await RealSeconds(seconds);
    GetRandomPoint();
}

void CivilianActorBehaviour::GetRandomPoint() {
    _getPointCoroutine.Stop();
    _getPointCoroutine = _actor.StartCoroutine(GetNewRandomPoint());
}

Routine CivilianActorBehaviour::GetNewRandomPoint() {
    const auto map = Map::Instance();
    const Vector3 center = map && map->CenterPoint ? map->CenterPoint->Position() : _actor.transform.Position();
    return Search([=] { return center; }, map ? map->MaxDistanceFromCenter : 20, 1, 1);
}

Routine CivilianActorBehaviour::Search(std::function<Vector3()> center, float radius, float retryPause,
                                       float nothingPause) {
    for (;;) {
        Vector3 point;
        if (!NavMeshRandomPoint::TryGetRandomPointOnNavMesh(center(), radius, point)) {
            co_await Seconds(nothingPause);
            continue;
        }
        while (!_actor.walk.CanReachTarget(point, _targetPoint)) co_await Seconds(retryPause);
        _gotPoint = true;
        co_return;
    }
}

void CivilianActorBehaviour::StopRoutines() {
    _idleCoroutine.Stop();
    _getPointCoroutine.Stop();
}

void CivilianActorBehaviour::Exit() {
    _actor.ActorNavMeshAgent->ResetPath();
    _actor.ActorNavMeshAgent->SetStopped(true);
    StopRoutines();
}

void CivilianActorBehaviour::Cleanup() { StopRoutines(); }

}  // namespace game
