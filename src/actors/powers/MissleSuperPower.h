#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

class Pool;

// Launches a rocket at the actor's target. All devices of a room see it fly; the one that runs the actor launches it.
class MissleSuperPower : public SuperPowerBase {
public:
    Ref<Transform> _firePoint;
    Ref<Pool> _pool;                                  // of RocketProjectiles
    std::vector<Ref<Collider>> _ignoreCollisionWith;  // through which rockets fly
    Ref<AudioSource> _attackSound;
    bool _mainAttack = false;  // takes the place of the actor's blows, and their animation

    void SwitchActive(bool activate, Transform* target) override;

    static MethodTable Methods();

protected:
    void Attack() override;

private:
    void SyncAttack(Vector3 direction, int id);
};

}  // namespace game
