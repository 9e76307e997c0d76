#pragma once

#include <functional>
#include <vector>

#include "engine/base/Component.h"
#include "weapons/IPoolObject.h"

namespace game {

class CombatActorBase;

// A projectile that an actor's power throws. It flies straight ahead, splashes on the first thing on its layers, and
// tells the thrower where.
class WaterProjectile : public Component, public IPoolObject {
public:
    // --- Designer's values ---
    float _speed = 12;  // metres a second
    std::vector<Ref<Collider>> _colliders;
    bool _playHitFxOnGround = true;
    Ref<Transform> puddleFx;  // the splash; a child of the projectile while it flies

    uint32_t layerMask = 0;  // layers that it splashes on; set by the thrower
    Ref<CombatActorBase> actor;

    void SetPool(Pool& pool, const std::vector<Ref<Collider>>& ignoreCollisionWith) override;
    void OnDie() override;
    void SetDamage(float, Transform*) override {}  // the thrower does the damage
    // `splash` is called once; this also makes the projectile ready to fly again
    void SetCallback(std::function<void(Vector3)> splash) override;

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
