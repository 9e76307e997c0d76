#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

// Slams the ground several times. Each slam hits the nearest victim, and has an effect and a sound of its own.
class WatchmanDoomSuperPower : public SuperPowerBase {
public:
    Ref<Transform> _attackPoint;
    float _attackRadius = 1;  // metres to each side of this point, half as much again up and down
    int _attacksCount = 3;    // number of slams; each is an event of the animation
    std::vector<Ref<GameObject>> _hitFxs;
    std::vector<Ref<Transform>> _hitFxHolders;  // parents of these effects until they are shown
    std::vector<Ref<AudioSource>> _hitSounds;
    Ref<GameObject> _hitGroundFx;  // shown from the beginning to the end of the power
    Ref<AudioSource> _hitGroundSound;
    float _finishAttackDelay = 1;  // seconds after the last slam

    void SwitchActive(bool activate, Transform* target) override;

    static MethodTable Methods();

protected:
    void Attack() override;
    void ShowSwitched(bool on) override;

private:
    void PlayHitGroudSound();
    void ShowSlam(int slam, int id);

    Ref<GameObject> _currentTarget;  // only victims on the layer of this object are hit
    int _currentAttack = 0;
};

}  // namespace game
