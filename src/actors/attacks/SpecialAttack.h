#pragma once

#include "engine/base/Component.h"

namespace game {
class CombatActorBase;
}

namespace game::SpecialAttacks {

// The situations in which an actor's behaviour calls an attack's Tick.
enum class SpecialAttackType { None, Melee, Range, OnDeath, AnyRange, Moving };

// An attack that an actor makes now and then beside its blows and powers, offline only. It is on the actor's object or
// below it. All its times are real seconds.
class SpecialAttack : public Component {
public:
    // --- Designer's values ---
    game::SpecialAttacks::SpecialAttackType SpecialAttackType = game::SpecialAttacks::SpecialAttackType::None;
    float _duration = 1;            // for attacks that end by time
    float _interval = 0;            // least time between two starts, counted from the first Tick; 0: no wait
    int _chancePercent = 100;       // percent of the possible starts that happen
    bool CanBeInterrupted = false;  // ends when the actor begins to fight hand to hand

    bool IsPlaying = false;

    virtual void Tick(Transform* target);  // starts the attack if it is due
    virtual void StartAttack(Transform* target);
    virtual void FinishAttack();

    void Start() override;

protected:
    bool CanAttackInterval();
    bool CanAttackChance() const;

    Ref<CombatActorBase> _sourceCombatActor;
    Ref<Transform> _target;
    double _startTime = 0, _intervalStartTime = 0;  // real seconds
    double begunAt = 0;                             // the same moment as _startTime, in game time
    bool _startedIntervalTimer = false;
};

// Ends all special attacks of the actor that are running.
void FinishPlaying(CombatActorBase& actor);

}  // namespace game::SpecialAttacks
