#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

class Pool;

// Launches a rocket at the actor's target. The device that controls the actor decides; the rocket flies on all devices
// of a room.
class MissleSuperPower : public SuperPowerBase {
public:
    Ref<Transform> _firePoint;
    Ref<Pool> _pool;                                  // a pool of RocketProjectiles
    std::vector<Ref<Collider>> _ignoreCollisionWith;  // rockets fly through these
    Ref<AudioSource> _attackSound;
    bool _mainAttack = false;  // replaces the actor's blows, and their animation

    void SwitchActive(bool activate, Transform* target) override;

    static MethodTable Methods();

protected:
    void Attack() override;

private:
    void SyncAttack(Vector3 direction, int id);
};

}  // namespace game
