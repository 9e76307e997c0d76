#pragma once

#include "core/StateMachine.h"

namespace game {

class CombatActorBase;
class SuperPowerBase;

// How an actor behaves by default: it hunts the nearest foe and strikes until one of them is down. While the player
// rides the actor, his input steers it. In a room only the owner of the actor runs this.
class DefaultActorBehaviour : public IExtendedState {
public:
    explicit DefaultActorBehaviour(CombatActorBase& actor) : _actor(actor) {}

    void Enter() override;
    void Exit() override;  // its special attacks end, too
    void Tick() override;
    void FixedTick() override;
    void OnTriggerStay(Collider& other) override;  // touching the target begins a fight
    void OnTriggerExit(Collider& other) override;  // and losing it ends one

protected:
    virtual void LaserAttack();
    virtual void UseSuperpower(SuperPowerBase& power);
    virtual void Attack();
    virtual Transform* GetTarget();

    CombatActorBase& _actor;
    float _minAddAttackDistance = 1.5f;  // metres between two bodies that a blow reaches over
    float _distanceToTarget = 0;

private:
    bool RunsHere();
    bool DropsAbsentTarget();
    bool Live();
    bool TickSpecialAttacks();
    bool TickMeleeAttacks();
    bool FightOn();
    void StrikeWhenDue();
    bool IsTargetInReach() const;
    bool MayStrikeFromHere() const;
    void FallWhenDead();
    void UpdateEnterTrigger();
    bool Bite(Collider& other);
    bool IsPartOfTarget(const Collider& other) const;
    bool IsWithin(const Collider& other, float distance) const;
    void BeginFight();
};

}  // namespace game
