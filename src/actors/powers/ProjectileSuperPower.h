#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

class AngleAndRadiusHandler;
class Pool;

// Throws a projectile at the target that hurts everyone where it lands.
class ProjectileSuperPower : public SuperPowerBase {
public:
    Ref<AudioSource> attackSound;
    Ref<Transform> firePoint;  // the hand; the projectile starts at the power itself
    Ref<Pool> pool;            // projectiles that report where they land

    float AttackRadius() const;  // metres; scales with the actor
    void SwitchActive(bool activate, Transform* target) override;

    void Wake() override;

    static MethodTable Methods();

protected:
    void Attack() override;
    virtual Vector3 Direction() const;  // direction of the throw
    virtual void SpawnProjectile(Vector3 direction);
    void Throw(Vector3 from, Vector3 direction);
    void Hit(Vector3 position);  // called where the projectile has landed

    float finishDelay = 1;  // seconds from the throw to the end of the attack
    Ref<game::AngleAndRadiusHandler> AngleAndRadiusHandler;

private:
    // Called on all devices; only the one that controls the actor does damage.
    void ThrowSync(Vector3 direction, int id);
};

}  // namespace game
