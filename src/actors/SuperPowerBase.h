#pragma once

#include "actors/ActorTypes.h"
#include "engine/base/Component.h"

namespace game {

// An extra attack of an actor, beside its blows. It ends by itself and then has to rest.
class SuperPowerBase : public Component {
public:
    using AttackType = SuperPowerAttackType;

    bool isAble = true;   // may be switched on now
    bool active = false;  // attacks
    AttackType attackType = AttackType::Melee;
    int identificator = 0;  // its place among the powers of the actor

    virtual bool HasTargetsToAttack() { return true; }
    virtual bool LetsActorWalk() const { return true; }  // while it works
    virtual void SwitchActive(bool activate, Transform* target) = 0;
    virtual void FinishAttack(int id) = 0;  // does nothing when another power is meant
};

}  // namespace game
