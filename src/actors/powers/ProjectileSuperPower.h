#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

class AngleAndRadiusHandler;
class Pool;

// Throws something at the target that hurts all where it lands.
class ProjectileSuperPower : public SuperPowerBase {
public:
    Ref<AudioSource> attackSound;
    Ref<Transform> firePoint;  // marks the hand; the throw starts at the power itself
    Ref<Pool> pool;            // of projectiles that call back where they splash

    float AttackRadius() const;  // metres; grows with the actor
    void SwitchActive(bool activate, Transform* target) override;

    void Wake() override;

    static MethodTable Methods();

protected:
    void Attack() override;
    virtual Vector3 Direction() const;  // of the throw
    virtual void SpawnProjectile(Vector3 direction);
    void Throw(Vector3 from, Vector3 direction);
    void Hit(Vector3 position);  // it has landed there

    float finishDelay = 1;  // seconds from the throw to the end of the attack
    Ref<game::AngleAndRadiusHandler> AngleAndRadiusHandler;

private:
    void ThrowSync(Vector3 direction, int id);  // on all devices; only the thrower's does damage
};

}  // namespace game
