#pragma once

#include "core/StateMachine.h"

namespace game {

class CombatActorBase;
class SuperPowerBase;

// The default behaviour: the actor hunts the nearest enemy and strikes until one of them is dead. While the player
// rides the actor, the player's input steers it. In a room only the device that controls the actor runs this.
class DefaultActorBehaviour : public IExtendedState {
public:
    explicit DefaultActorBehaviour(CombatActorBase& actor) : _actor(actor) {}

    void Enter() override;
    void Exit() override;  // also ends the actor's special attacks
    void Tick() override;
    void FixedTick() override;
    void OnTriggerStay(Collider& other) override;  // begins a fight when the actor touches its target
    void OnTriggerExit(Collider& other) override;  // ends the fight when the target gets away

protected:
    virtual void LaserAttack();
    virtual void Attack();
    virtual Transform* GetTarget();

    CombatActorBase& _actor;
    float _minAddAttackDistance = 1.5f;  // metres between two bodies that a blow can bridge
    float _distanceToTarget = 0;

private:
    bool RunsHere();
    bool DropsAbsentTarget();
    bool Live();
    bool TickSpecialAttacks();
    bool TickMeleeAttacks();
    bool FightOn();
    void UseSuperpower(SuperPowerBase& power);
    void TurnToTarget();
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
