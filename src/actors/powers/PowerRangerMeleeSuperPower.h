#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

// One heavy blow that hits the enemy nearest to a fist or a weapon.
class PowerRangerMeleeSuperPower : public SuperPowerBase {
public:
    Ref<Transform> _attackPoint;
    float _attackRadius = 1;  // metres round this point
    Ref<AudioSource> _attackSound;
    bool _playSoundOnHit = true;  // false: the sound plays when the power is switched on
    bool _useFinishAttackDelay = false;
    float _finishAttackDelay = 0.5f;  // seconds from the strike to the end

    void SwitchActive(bool activate, Transform* target) override;

protected:
    void Attack() override;
    void ShowSwitched(bool on) override;
    void ShowStrike() override;
};

}  // namespace game
