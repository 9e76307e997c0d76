#pragma once

#include <functional>
#include <vector>

#include "engine/base/Component.h"
#include "weapons/IPoolObject.h"

namespace game {

class CombatActorBase;

// Something thrown by a power: flies straight on, splashes on the first thing it may hit and tells its thrower where.
class WaterProjectile : public Component, public IPoolObject {
public:
    // --- Designer's values ---
    float _speed = 12;  // metres a second
    std::vector<Ref<Collider>> _colliders;
    bool _playHitFxOnGround = true;
    Ref<Transform> puddleFx;  // the splash; below the projectile while it flies

    uint32_t layerMask = 0;  // what it splashes on; who throws it says so
    Ref<CombatActorBase> actor;

    void SetPool(Pool& pool, const std::vector<Ref<Collider>>& ignoreCollisionWith) override;
    void OnDie() override;
    void SetDamage(float, Transform*) override {}                    // its thrower does the damage
    void SetCallback(std::function<void(Vector3)> splash) override;  // also makes it ready to fly again

    void Wake() override;
    void OnEnable() override;
    void PhysicsStep() override;
    void OnTriggerEnter(Collider& other) override;
    void OnDestroy() override;

private:
    Routine DieInTime();
    void ShowSplash(Vector3 point);

    Ref<Pool> _pool;
    Ref<Body> _rb;
    std::function<void(Vector3)> OnSplash;
    bool _exploded = false;
};

}  // namespace game
