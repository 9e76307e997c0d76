#pragma once

#include "actors/attacks/SpecialEffect.h"

namespace game::SpecialAttacks {

// A ball that hurts who is inside, once or again and again. Everybody suffers once each time.
class AoEDamageArea : public SpecialEffect {
public:
    float _damage = 5;
    float _radius = 3;  // metres; grows with an actor above it
    bool _damageOverTime = false;
    float _damageInterval = 1;  // real seconds
    bool _singleAttackOnStart = false;
    float _attackDelay = 0;  // real seconds until then
    bool _usePush = false;
    float _pushForce = 300;

    virtual void DoAreaDamage();

    void Start() override;
    void Update() override;

private:
    Routine DamageOnce();

    double _startTime = 0, _lastDamageTime = 0;
};

}  // namespace game::SpecialAttacks
