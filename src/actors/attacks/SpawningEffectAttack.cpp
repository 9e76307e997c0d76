#include "actors/attacks/SpawningEffectAttack.h"

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorBase.h"
#include "actors/attacks/SpecialEffect.h"
#include "actors/powers/AnimationEventsHandler.h"
#include "engine/base/World.h"

namespace game::SpecialAttacks {

void SpawningEffectAttack::OnEnable() {
    if (_triggeredByAnimation && _animationEventsHandler)
        _animationEventsHandler->OnSpecialAttackTriggered.Add(*this, &SpawningEffectAttack::Release);
}

void SpawningEffectAttack::OnDisable() {
    if (_triggeredByAnimation && _animationEventsHandler)
        _animationEventsHandler->OnSpecialAttackTriggered.Remove(*this, &SpawningEffectAttack::Release);
}

void SpawningEffectAttack::Start() {
    SpecialAttack::Start();
    _animator = GetComponentInParent<ActorAnimator>(true);
    _actorNavMeshAgent = GetComponentInParent<ActorNavMeshAgent>(true);
}

// Counts game time, as slow motion also slows down the animation that spawns the effect.
void SpawningEffectAttack::Update() {
    if (IsPlaying && Time().Now() - begunAt > _duration) FinishAttack();
}

void SpawningEffectAttack::StartAttack(Transform* target) {
    SpecialAttack::StartAttack(target);
    _startedIntervalTimer = false;
    if (_actorNavMeshAgent) {
        _actorNavMeshAgent->ResetPath();
        _actorNavMeshAgent->SetStopped(true);
    }
    if (!_triggeredByAnimation) return SpawnEffect();
    if (_sourceCombatActor) _sourceCombatActor->animFighting = false;
    if (_animator && !_animationName.empty()) _animator->SetTrigger(_animationName);
}

// Spawns the effect only if this attack is running, as another attack of the actor may use the same animation.
void SpawningEffectAttack::Release() {
    if (IsPlaying) SpawnEffect();
}

void SpawningEffectAttack::SpawnEffect() {
    if (!_spawnedEffect) return;
    const Pose place{(_spawnPoint ? *_spawnPoint : transform).Position(), {}};
    GameObject& made = Instantiate(*_spawnedEffect, nullptr, &place);
    for (SpecialEffect* effect : made.GetComponentsInChildren<SpecialEffect>(true))
        effect->Initialize(_sourceCombatActor.Get(), _target.Get());
    made.SetActive(true);
}

}  // namespace game::SpecialAttacks
