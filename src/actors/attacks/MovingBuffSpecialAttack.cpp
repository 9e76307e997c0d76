#include "actors/attacks/MovingBuffSpecialAttack.h"

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/Moves.h"

namespace game {

void MovingBuffSpecialAttack::Start() {
    SpecialAttack::Start();
    _actorAnimator = GetComponentInParent<ActorAnimator>(true);
    _actorNavMeshAgent = GetComponentInParent<ActorNavMeshAgent>(true);
    if (_actorNavMeshAgent && _actorNavMeshAgent->Agent()) _defaultSpeed = _actorNavMeshAgent->Agent()->speed;
}

void MovingBuffSpecialAttack::StartAttack(Transform* target) {
    SpecialAttack::StartAttack(target);
    if (_actorAnimator && !_animationName.empty()) _actorAnimator->SetTrigger(_animationName);
    if (_fx) _fx->SetActive(true);
    if (_actorNavMeshAgent) _actorNavMeshAgent->SetSpeed(_defaultSpeed * (1 + _speedBuffPercent / 100));
}

void MovingBuffSpecialAttack::FinishAttack() {
    SpecialAttack::FinishAttack();
    if (_actorNavMeshAgent) _actorNavMeshAgent->SetSpeed(_defaultSpeed);
    if (_actorAnimator) _actorAnimator->SetTrigger("Idle");
    if (_fx) _fx->SetActive(false);
}

void MoveSite::SetUpRush(MovingBuffSpecialAttack& rush) const {
    rush._animationName = "Rush";
    if (row.speed > 0) rush._speedBuffPercent = row.speed;
    if (!row.strike.empty()) rush._fx = Effect(row.strike, PointAt(row.at));
}

static const MoveMaker rushing("MovingBuffSpecialAttack",
                               [](const MoveSite& site) { site.SetUpRush(site.AddAttack<MovingBuffSpecialAttack>()); });

}  // namespace game
