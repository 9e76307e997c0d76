#pragma once

#include "engine/base/Component.h"
#include "weapons/IPoolObject.h"

namespace game {

class CombatActorBase;

// The rocket of a MissleSuperPower. It flies straight on and explodes at the first contact, or when its time is up. It
// hurts an actor once for each collider within its reach, except the actor that fired it.
class RocketProjectile : public Component, public IPoolObject {
public:
    // --- Designer's values ---
    Ref<GameObject> _model;
    float _speed = 15;  // metres a second
    std::vector<Ref<Collider>> _colliders;
    Ref<GameObject> _explosionFx;  // has an FX component
    float _explosionDelay = 8;     // real seconds of flight
    float _attackRadius = 2;       // metres

    void Initialize(Pool& pool, const std::vector<Ref<Collider>>& ignoreCollisionWith, float damage, uint32_t layers);
    void Launch(Vector3 direction);

    void SetPool(Pool&, const std::vector<Ref<Collider>>&) override {}  // Initialize sets the pool
    void OnDie() override;                                              // called when the explosion is over
    void SetDamage(float, Transform*) override {}
    void SetCallback(std::function<void(Vector3)>) override {}

    void Update() override;
    void OnTriggerEnter(Collider& other) override;
    void OnDestroy() override;

private:
    bool HasFired(const CombatActorBase& actor) const;
    void Explode();

    Ref<Pool> _pool;
    uint32_t _attackLayers = 0;
    float _damage = 0;
    Vector3 initialDirection;
    double _startTime = 0;  // real seconds
    bool _moving = false;
};

}  // namespace game
