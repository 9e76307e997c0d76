#include "actors/attacks/SpecialAttack.h"

#include "actors/CombatActorBase.h"
#include "engine/base/World.h"

namespace game::SpecialAttacks {

void SpecialAttack::Start() {
    if (!_sourceCombatActor) _sourceCombatActor = GetComponentInParent<CombatActorBase>(true);
}

void SpecialAttack::Tick(Transform* target) {
    if (IsPlaying || !target) return;
    const bool due = CanAttackInterval();
    if (CanAttackChance() && due) StartAttack(target);
}

bool SpecialAttack::CanAttackInterval() {
    if (_interval == 0) return true;
    const double now = Time().RealNow();
    if (_startedIntervalTimer && now - _intervalStartTime <= _interval) return false;
    _intervalStartTime = now;
    return std::exchange(_startedIntervalTimer, true);
}

bool SpecialAttack::CanAttackChance() const { return _chancePercent >= 100 || Random().Range(1, 101) < _chancePercent; }

void SpecialAttack::StartAttack(Transform* target) {
    _startTime = Time().RealNow();
    begunAt = Time().Now();
    _target = target;
    IsPlaying = true;
}

void SpecialAttack::FinishAttack() {
    _intervalStartTime = Time().RealNow();
    IsPlaying = false;
}

void FinishPlaying(CombatActorBase& actor) {
    for (const Ref<SpecialAttack>& attack : actor.SpecialAttacks)
        if (attack && attack->IsPlaying) attack->FinishAttack();
}

}  // namespace game::SpecialAttacks
