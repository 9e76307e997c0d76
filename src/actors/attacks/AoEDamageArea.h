#pragma once

#include "actors/attacks/SpecialEffect.h"

namespace game::SpecialAttacks {

// A sphere that hurts everyone inside, once or repeatedly. Each victim is hurt once at a time.
class AoEDamageArea : public SpecialEffect {
public:
    float _damage = 5;
    float _radius = 3;  // metres; scales with the actor that the area is attached to
    bool _damageOverTime = false;
    float _damageInterval = 1;  // real seconds
    bool _singleAttackOnStart = false;
    float _attackDelay = 0;  // real seconds before the single attack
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
