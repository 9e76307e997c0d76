#pragma once

#include "engine/base/Component.h"
#include "weapons/IPoolObject.h"

namespace game {

class MuzzleFlash;
class Pool;

// The gun of an actor, a drone or a craft. Its owner aims from the fire point and decides when to fire; the projectile
// leaves from the weapon itself.
class SimpleWeapon : public Component {
public:
    // --- Designer's values ---
    Ref<Pool> pool;
    Ref<Transform> firePoint;
    Ref<MuzzleFlash> muzzleFlash;  // if not set: one below this object
    Ref<AudioSource> fireSound;
    int _id = 0;      // index among the weapons that its owner fires by number; -1: not one of these
    float ratio = 1;  // least seconds between two shots; the owner has to keep to it

    // Fires once, on this device only.
    IPoolObject* Fire(Vector3 target);
    // Called on all devices for all weapons of the owner: only the weapon with this id fires.
    void FireSync(Vector3 target, int id);
    // Sets the damage of the shot that FireSync has just fired.
    void SetDamageForLastProjectile(int damage);
    void FireAndSetDamage(Vector3 target, int damage);

    void Start() override;

    static MethodTable Methods();

private:
    IPoolObject* Fire(Vector3 target, const int* damage);

    Ref<IPoolObject> lastProjectile;
};

}  // namespace game
