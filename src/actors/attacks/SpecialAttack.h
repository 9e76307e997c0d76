#pragma once

#include "engine/base/Component.h"

namespace game {
class CombatActorBase;
}

namespace game::SpecialAttacks {

// When the actor's behaviour offers an attack its chance to begin.
enum class SpecialAttackType { None, Melee, Range, OnDeath, AnyRange, Moving };

// A move that an actor makes now and then beside its blows and powers, offline only. It stands on the actor's object or
// below it. All its times are real seconds.
class SpecialAttack : public Component {
public:
    // --- Designer's values ---
    game::SpecialAttacks::SpecialAttackType SpecialAttackType = game::SpecialAttacks::SpecialAttackType::None;
    float _duration = 1;            // of those that end by time
    float _interval = 0;            // between two starts; the first offer only begins to count it. 0: no wait
    int _chancePercent = 100;       // how likely it is that the attack starts when it may
    bool CanBeInterrupted = false;  // ends when the actor gets into a fight hand to hand

    bool IsPlaying = false;

    virtual void Tick(Transform* target);  // may begin now
    virtual void StartAttack(Transform* target);
    virtual void FinishAttack();

    void Start() override;

protected:
    bool CanAttackInterval();
    bool CanAttackChance() const;

    Ref<CombatActorBase> _sourceCombatActor;
    Ref<Transform> _target;
    double _startTime = 0, _intervalStartTime = 0;
    bool _startedIntervalTimer = false;
};

// Ends what the actor is in the middle of.
void FinishPlaying(CombatActorBase& actor);

}  // namespace game::SpecialAttacks
