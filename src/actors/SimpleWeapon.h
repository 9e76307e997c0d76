#pragma once

#include "engine/base/Component.h"
#include "weapons/IPoolObject.h"

namespace game {

class MuzzleFlash;
class Pool;

// The gun of an actor, a drone or a craft. Its owner aims from the fire point and says when; the projectile leaves from
// the weapon itself.
class SimpleWeapon : public Component {
public:
    // --- Designer's values ---
    Ref<Pool> pool;
    Ref<Transform> firePoint;
    Ref<MuzzleFlash> muzzleFlash;  // at first the one below it
    Ref<AudioSource> fireSound;
    int _id = 0;      // its place among the weapons of its owner
    float ratio = 1;  // least seconds between two shots, kept by the owner

    // One shot, on this device only.
    IPoolObject* Fire(Vector3 target);
    // What its owner has every device do: only the weapon with this number fires.
    void FireSync(Vector3 target, int id);
    // For the shot that FireSync has just fired.
    void SetDamageForLastProjectile(int damage);
    void FireAndSetDamage(Vector3 target, int damage);

    void Start() override;

    static MethodTable Methods();

private:
    IPoolObject* Fire(Vector3 target, const int* damage);

    Ref<IPoolObject> lastProjectile;
};

}  // namespace game
