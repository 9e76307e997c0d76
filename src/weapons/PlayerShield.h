#pragma once

#include "engine/physics/Collider.h"
#include "weapons/IPoolObject.h"

namespace game {

// A bubble that keeps bombs and actors away from the player. His own shots pass through it, and so does he.
class PlayerShield : public Component, public IPoolObject {
public:
    float Radius = 4;                // metres
    Ref<engine::Collider> Collider;  // on the layer "Wall"
    Ref<Transform> looks;            // the visible part; it grows when the shield appears
    float _lifeTime = 5;             // real seconds

    void Initialize(Pool& pool);  // call before it is switched on
    bool IsObjectInShield(Vector3 position) const {
        return Vector3::Distance(transform.Position(), position) < Radius - 0.3f;
    }
    // Lets a shot of the player pass through all shields.
    static void LetPass(GameObject& shot);

    // The shield is no projectile, so the pool's calls have no effect.
    void SetPool(Pool&, const std::vector<Ref<engine::Collider>>&) override {}
    void OnDie() override {}
    void SetDamage(float, Transform*) override {}
    void SetCallback(std::function<void(Vector3)>) override {}

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    Ref<Pool> _pool;
    std::vector<Ref<engine::Collider>> inside;  // things that stood there when the shield appeared
    double _startTime = 0;                      // real time
    bool _isActive = false;
};

}  // namespace game
