#pragma once

#include "actors/CombatActorBase.h"

namespace game::SpecialAttacks {

// When the actor's behaviour offers an attack its chance to begin.
enum class SpecialAttackType { None, Melee, Range, OnDeath, AnyRange, Moving };

// A move that an actor makes now and then beside its blows, offline only.
class SpecialAttack : public Component {
public:
    game::SpecialAttacks::SpecialAttackType SpecialAttackType = game::SpecialAttacks::SpecialAttackType::None;
    bool CanBeInterrupted = false;  // ends when the actor gets into a fight hand to hand
    bool IsPlaying = false;

    virtual void Tick(Transform* target) = 0;  // may begin now
    virtual void FinishAttack() { IsPlaying = false; }
};

// Ends what the actor is in the middle of.
inline void FinishPlaying(CombatActorBase& actor) {
    for (const Ref<SpecialAttack>& attack : actor.SpecialAttacks)
        if (attack && attack->IsPlaying) attack->FinishAttack();
}

}  // namespace game::SpecialAttacks
