#pragma once

#include "core/Hit.h"
#include "engine/base/Component.h"
#include "weapons/IPoolObject.h"

namespace game {

// A shot that flies straight and hurts the first thing that it hits.
class Bullet : public Component, public IPoolObject {
public:
    float speed = 60;       // metres a second
    Ref<Transform> impact;  // the mark that it leaves; it is not a child but stays in the world
    uint32_t marks = 1;     // layers on which it leaves a mark; by default only the layer Default
    float damage = 30;

    void SetPool(Pool& pool, const std::vector<Ref<Collider>>& ignoreCollisionWith) override;
    void OnDie() override;
    void SetDamage(float newDamage, Transform* source) override;
    void SetCallback(std::function<void(Vector3)> callback) override;
    void AddIgnoreCollision(const std::vector<Ref<Collider>>& colliders);

    void ShowHitImpact(const Collision& collision);
    Hit HitOf(const Collision& collision);

    void Wake() override;
    void OnEnable() override;
    void PhysicsStep() override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnDestroy() override;

private:
    Routine ReturnInTime();

    Ref<Pool> _pool;
    Ref<Body> rb;
    Ref<Collider> collider;
    float t = 0;  // seconds for which the bullet has hardly moved
};

}  // namespace game
