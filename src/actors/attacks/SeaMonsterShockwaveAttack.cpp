#include "actors/attacks/SeaMonsterShockwaveAttack.h"

#include "actors/ActorAnimator.h"
#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "engine/audio/AudioSource.h"

namespace game {

void SeaMonsterShockwaveAttack::StartAttack(Transform* target) {
    SpecialAttack::StartAttack(target);
    _startedIntervalTimer = false;
    if (_sfx) _sfx->Play();
    if (_sourceCombatActor) _sourceCombatActor->animFighting = false;
    _spawnAttackEffectCoroutine.Stop();
    _spawnAttackEffectCoroutine = StartRoutine(SpawnLater());
    if (_animator && !_animationName.empty()) _animator->SetTrigger(_animationName);
}

Routine SeaMonsterShockwaveAttack::SpawnLater() {
    co_await RealSeconds(0.6f);
    SpawnEffect();
    co_await RealSeconds(0.5f);
    // A super power that has begun meanwhile would end before its blow.
    if (_animator && _sourceCombatActor && !_sourceCombatActor->dead &&
        !_sourceCombatActor->AtLeastOneSuperPowerIsActive())
        _animator->SetTrigger("Idle");
}

static const MoveMaker shockwave("SeaMonsterShockwaveAttack", [](const MoveSite& site) {
    auto& attack = site.AddAttack<SeaMonsterShockwaveAttack>();
    site.SetUpSpawning(attack);
    attack._triggeredByAnimation = false;
    attack._sfx = site.Sound(site.row.sound);
});

}  // namespace game
